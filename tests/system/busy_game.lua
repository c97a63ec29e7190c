-- An entry script that leaves as much outstanding as it can, and restarts once. SILENT_URL never answers.
local run = Preferences.GetInt("run", 0) + 1
local tweens = Engine.TweenEngine.B
local http = LumoKit.Services.Retrieve(LumoKit.IHttpService)
local silent, folder = os.getenv("SILENT_URL"), Application.PersistentDataPath

local function makeWork()
  local object = SceneObject("busy")
  tweens:LocalMove(object.Transform, Vector3(1, 2), 100):OnComplete(function() end)
  http:HttpGet("file://" .. folder .. "/assets/Bootstrap/main.lua", function() end)
  http:HttpGet(silent, function() end)
  Assets.AssetApi.LoadAsync("lua/Home/home", TextAsset, function() end)
  Supports.TimeTrigger(100):Perform().Completed:AddListener(function() end)
  return WebRequest.Get(silent):Send()
end

function START_GAME()
  Preferences.SetInt("run", run)
  print("run " .. run .. " has started")
  Match3.BatchDownloader({ Match3.BatchDownloader.UrlFilePair(silent, folder .. "/level" .. run) }):StartDownload()
  LumoKit.Bridge.AttachMono(SceneObject("worker"), { Update = makeWork, OnDestroy = makeWork })
  request = makeWork()
  finaliser = setmetatable({}, { __gc = function()
    tweens:KillAll(false)
    pcall(makeWork) -- At a quit the HTTP service has gone with the other objects.
    Preferences.SetString("last words", "run " .. run .. " was finalised")
  end })
  if run == 1 then LumoKit.Bridge.RequestSoftRestart("BugFix") end
end
