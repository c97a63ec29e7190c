-- The entry script. The host requires it, then calls START_GAME; after a soft restart it does both again.
local Events = require "Bootstrap.events"
local Home = require "Home.home"
require "Editor.actions"

-- A configuration table is read from the package when it is first queried.
for _, setProvider in pairs(gen.conf.conf_loader.Data.LazyLoaderSetter) do
  setProvider(function(file)
    local asset = Assets.AssetApi.Load("config/" .. file, Engine.TextAsset)
    return asset and asset.Bytes
  end)
end

LumoKit.Bridge.SetNotifyToLua(Events.Dispatch)

function START_GAME()
  Home.Open()
  LumoKit.Bridge.CloseLaunchLoading()
  print("The sample game has started")
end
