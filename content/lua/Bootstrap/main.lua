-- The entry script. The host requires it, then calls START_GAME; after a soft restart it does both again.
local Events = require "Bootstrap.events"
local Tables = require "Bootstrap.tables"
local Home = require "Home.home"
local EditorActions = require "Editor.actions"

Tables.Open()
LumoKit.Bridge.SetNotifyToLua(Events.Dispatch)

function START_GAME()
  -- A soft restart closes the chat connection, and leaves it to the scripts to ask for it again.
  Supports.Support.Initialize()
  Home.Open()
  LumoKit.Bridge.CloseLaunchLoading()
  print("The sample game has started")
end

-- The host never calls START_GAME when the editor was the first scene, so after a soft restart nothing would be shown.
if EditorActions.HasLeftFirstScene() then START_GAME() end
