-- Video, sound, vibration, analytics, the game server, pointer listeners and the scripts' own debug options.
local GameServer = require "Bootstrap.game_server"
local AudioExt, Videos, Listener = LumoKit.AudioExt, Match3.VideoPreloader, Match3.UIEventListener

local INTRO, LOOP = "helpers_intro.avi", "helpers_loop.avi"

-- Videos play from the writable directory, to which a game would download them.
local function unpackVideo(location, name)
  Videos.PrepareForOverwrite(name)
  local file <close> = assert(io.open(Match3.Applet.PersistentDirectory .. name, "wb"))
  assert(file:write(Assets.AssetApi.Load(location, Engine.TextAsset).Bytes))
end

local function declareOptions(star, show)
  local values = { Visible = true, Size = 96 }
  local cheat = LumoKit.Bridge.SetupDebuggingCheat({
    GetValue = function(_, field) return values[field] end,
    SetValue = function(_, field, value)
      values[field] = value
      star.SceneObject:SetActive(values.Visible)
      Match3.UPerf.SetSizeDelta(star, values.Size, values.Size)
    end,
    Notify = function(_, name)
      Match3.UPerf.SetAnchoredPosition(star, 0, 0)
      show("Debug option: " .. name)
    end,
  })
  cheat:AddProperty("Star", "Visible", 1, "boolean")
  cheat:AddProperty("Star", "Size", 2, "integer", "Size in units")
  cheat:AddNotify("Star", "Back to the middle", 3)
end

local function open(screen)
  local root = screen.load("samples/helpers/screen", screen.ui)
  local named = {}
  for _, part in pairs(root:GetComponentsInChildren(Engine.Transform)) do named[part.Name] = part end
  local function show(text) named.Status:GetComponent(Engine.RichText).Text = text end
  local function on(button, action) named[button]:GetComponent(Engine.Button).OnClick:AddListener(action) end

  unpackVideo("samples/helpers/intro", INTRO)
  unpackVideo("samples/helpers/loop", LOOP)
  local function replay() Videos.PlaySequenceOn(named.Video:GetComponent(Engine.VideoDisplay), INTRO, LOOP) end
  on("Replay", replay)
  on("StopVideo", Videos.StopSequence)
  replay()

  local speaker = root:GetComponent(Engine.Transform).SceneObject
  AudioExt.LoadInitBank(false)
  AudioExt.LoadBank("Sample")
  for _, material in ipairs({ "Glass", "Wood" }) do
    on(material, function()
      AudioExt.SetSwitch("Material", material, speaker)
      AudioExt.PostEvent("Play_Tap", speaker)
    end)
  end
  on("Music", function() AudioExt.PostEvent("Play_Music") end)
  on("StopMusic", function() AudioExt.PostEvent("Stop_Music") end)
  named.Volume:GetComponent(Engine.Slider).OnValueChanged:AddListener(function(fraction)
    AudioExt.SetRTPCValue("MusicVolume", fraction * 100, AudioExt.EmitterObject)
  end)

  on("Vibrate", function()
    LumoKit.VibrationExt.PresetSuccess()
    show("Vibrations recorded: " .. Engine.Haptics.Played().Count)
  end)
  on("Trace", function()
    local event = Match3.DataCounter.NewEvent("sample_tap"):AddFloat("volume", named.Volume:GetComponent(Engine.Slider).Value)
    event:FinishAndEmit()
    show("Sent " .. event:GetResult())
  end)
  on("Server", function()
    GameServer.Call("/rtm/token", nil, function(reply)
      if not Engine.Object.IsAlive(root) then return end
      show("The game server: " .. (reply.success and "answered at " .. os.date("%X", reply.ts) or reply.msg))
    end)
  end)
  on("Console", Engine.DebugConsole.ShowPanel)
  declareOptions(named.Star, show)

  Listener.AddDrag(named.Star.SceneObject, function(_, pointer)
    local x, y = Match3.UPerf.ScreenPointToWorldPointInRectangle(
      named.Star, pointer.PressEventCamera, pointer.Position.x, pointer.Position.y)
    Match3.UPerf.SetPosition(named.Star, x, y, named.Star.Position.z)
  end)
end

local function close()
  Videos.Release()
  AudioExt.UnloadBank("Sample")
  AudioExt.UnloadInitBank()
  LumoKit.Bridge.DebuggingCheat:Dispose()
  LumoKit.Bridge.DebuggingCheat = nil
end

return { title = "Helpers", Open = open, Close = close }
