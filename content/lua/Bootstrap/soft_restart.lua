-- What the host asks before it restarts the scripts. Each answers true, or false and a message.
local SoftRestart = {}

-- Asked in every frame until it agrees. A real game would wait for the end of a level here.
function SoftRestart.CanRestart(reason)
  return true
end

-- The scene is still whole: the time to save.
function SoftRestart.BeforeRestart(reason)
  require("Editor.actions").CloseBoard()
  require("Home.home").CloseSample()
  return true
end

-- The host has destroyed the objects named "Applet", "UISystem" and "Pool". Next it drops the functions that it still holds.
function SoftRestart.DropLuaRoots()
  return true
end

return SoftRestart
