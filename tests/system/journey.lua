-- A day with the host, from the cold start to an AI batch. The test appends this to the sample's entry script. It works
-- the game's own window from outside, with the X server's pointer and keyboard.
local Events = require "Bootstrap.events"
local MARKER = Match3.Applet.PersistentDirectory .. "packages/ManifestFiles/Default.version"

local function waitFor(what, condition)
  local deadline = os.time() + 120
  while true do
    local result = condition()
    if result then return result end
    if os.time() > deadline then error("gave up waiting for " .. what, 2) end
    coroutine.yield(true)
  end
end

local function pause(seconds)
  coroutine.yield(Engine.WaitForSeconds(seconds, true))
  for _ = 1, 3 do coroutine.yield(true) end
end

-- The first active object with this path of names, whose steps may skip levels.
local function find(path)
  for _, box in pairs(Engine.Object.FindObjectsOfType(Engine.RectTransform)) do
    local pattern = "/" .. path:gsub("/", "/.-%%f[^/]") .. "$"
    if box.Name == path:match("[^/]*$") and ("/" .. box.SceneObject.Path):find(pattern) then return box end
  end
end

local function shows(words)
  for _, text in pairs(Engine.Object.FindObjectsOfType(Engine.RichText)) do
    if text.Text:find(words, 1, true) then return true end
  end
end

-- The middle of the object on the screen, once nothing covers it.
local function pointOn(path)
  local box = find(path)
  if not box then return end
  local point = box:TransformPoint(Engine.Vector3(box.Rect.Center.x, box.Rect.Center.y))
  local camera = box.Root:GetComponentInChildren(Engine.Canvas).WorldCamera
  if camera then point = camera:WorldToScreenPoint(point) end
  local hits = Engine.EventSystem.RaycastAll(point.XY)
  return hits.Count > 0 and hits[0].Target.Transform:IsChildOf(box) and point
end

local function click(path)
  print("journey: click " .. path)
  local point, former = nil, nil
  waitFor(path, function()
    former, point = point, pointOn(path)
    return point and point == former
  end)
  assert(os.execute(("xdotool mousemove %.0f %.0f click 1"):format(point.x, Engine.Screen.Height - point.y)))
  pause(0.1)
end

local function enter(path, text)
  click(path)
  assert(os.execute("xdotool key ctrl+a type -- '" .. text .. "'"))
  waitFor(text, function() return find(path):GetComponent(Engine.InputField).Text == text end)
end

local function beforeTheUpdate()
  local hub = Supports.Support.Inst
  waitFor("the logins", function() return hub.LoginData and hub.RtmProxy.LoginOk end)

  local sent
  Events.On(Supports.M3Events.M3_RtmSendGroupChat, function(event) sent = event end)
  assert(hub.RtmProxy:SendGroupChat(7, "hello") == 0)
  assert(waitFor("the chat", function() return sent end).Code == 0)

  assert(gen.conf.conf_loader.Data.GetItem(29).name == "Coin")

  local save = gen.fbs.UserDataT()
  save.Album = { CardIds = { 7, 8 } }
  assert(gen.fbs.UserDataT.DeserializeFromBinary(save:SerializeToBinary()).Album.CardIds[1] == 8)

  click("Samples/widgets")
  click("Buttons/Plain")
  waitFor("the widget's event", function() return shows("onClick") end)
  click("Bar/Back")

  click("Samples/animation")
  local tile = Engine.SceneObject.Find("Bezier/Tile").Transform
  local function rests() return math.abs(tile.LocalPosition.y) < 1e-3 end
  waitFor("the tile to rest", rests)
  click("Bezier")
  waitFor("the tween to start", function() return not rests() end)
  waitFor("the tween to end", rests)
  click("Bar/Back")

  click("Samples/farm")
  click("Tasks/Yard0")
  waitFor("the build", function() return find("Tasks/Yard1"):GetComponent(Engine.Button).Interactable end)
  click("Bar/Back")

  waitFor("the update", function() return Engine.File.ReadAllText(MARKER) == "105" end)
  click("Card/Restart")
end

local function inTheEditor()
  click("Samples/editor")
  click("AuthView/OperationButton")
  waitFor("the levels", function() return pointOn("FindId") end)
  enter("FindId", "1")
  click("Go")
  click("LevelButtons/Edit")

  click("Palette/Coin")
  click("GridView")
  waitFor("the change mark", function() return find("Bar/Modified") end)
  click("Bar/Config")
  enter("LEConfigMainPanel/move/Input", "31")
  click("LEConfigMainPanel/Save")
  click("SaveLevelButton")
  click("TestLevelButton")
  waitFor("the saved rules in test play", function() return shows("31 moves") end)
  click("BackToEditor")

  click("Bar/Levels")
  click("LevelButtons/Push")
  click("AiBatch")
  enter("LevelIds", "1 2")
  click("LEAIBatchPanel/Import")
  enter("BatchTitle", "journey")
  click("Request/Start")
  waitFor("the jobs", function()
    click("Results/Poll")
    return shows("status:Completed")
  end)
  click("Results/Download")
  click("Analyze")
  waitFor("the report", function() return shows("导出完成") end)
  print("journey: done")
  Engine.Application.Quit()
end

local startGame = START_GAME
function START_GAME()
  startGame()
  local stage = Assets.AssetApi.GetPackage("Default").ActiveVersion == "100" and beforeTheUpdate or inTheEditor
  Engine.SceneObject("Pool").Transform:StartCoroutine(coroutine.wrap(function()
    local ok, failure = xpcall(stage, debug.traceback)
    if ok then return end
    Engine.Debug.LogError(failure)
    Engine.Application.Quit(1)
  end))
end
