-- The global functions that the level editor calls. It has switched itself off by then, and Bridge.OnReturnEditor
-- brings it back.
local Board = require "Editor.board"
local Home = require "Home.home"
local Bridge = LumoKit.Bridge

local NO_STEP_OFFSET = -1000
local Actions = {}
local shown, gameWindows = {}, nil

function Actions.CloseBoard()
  for _, object in ipairs(shown) do Engine.Object.Destroy(object) end
  if gameWindows then gameWindows:SetActive(true) end
  shown, gameWindows = {}, nil
end

-- Whether the editor was the first scene, and has since switched itself off.
function Actions.HasLeftFirstScene()
  return Engine.SceneManager.ActiveScene.Name == "Match3Editor" and not Engine.SceneObject.Find("/LevelEditor")
end

local function returnToEditor()
  Actions.CloseBoard()
  Bridge.OnReturnEditor()
end

-- Gives the level; or nothing, and the editor again, when it cannot be shown.
local function showBoard(levelId, aspect)
  Actions.CloseBoard()  -- The editor also comes back by itself, to ask before its window closes.
  gameWindows = Engine.SceneObject.Find("UISystem")
  if gameWindows then gameWindows:SetActive(false) end
  local ok, level = pcall(Board.ReadLevel, levelId)
  if not ok then
    returnToEditor()
    error(level, 0)
  end
  table.insert(shown, Board.Show(level, aspect))
  return level
end

function EDITOR_GAME(levelId, maximumProp, superColorBall, superBomb, stepOffset, progress)
  local level = showBoard(levelId, Engine.Screen.Width / Engine.Screen.Height)

  local facts = { ("<b>Level %d</b>"):format(levelId), level.Config.Move .. " moves" }
  if maximumProp then table.insert(facts, "all boosters") end
  if superColorBall then table.insert(facts, "super colour ball") end
  if superBomb then table.insert(facts, "super bomb") end
  if stepOffset ~= NO_STEP_OFFSET then table.insert(facts, "step offset " .. stepOffset) end
  if progress then
    local values = {}
    for i = 0, progress.Count - 1 do values[i + 1] = ("%g"):format(progress[i]) end
    table.insert(facts, "curve " .. table.concat(values, " "))
  end

  local bar = Engine.Object.Instantiate(Assets.AssetApi.Load("Groups/Level/EditorTestUI", Engine.SceneObject))
  table.insert(shown, bar)
  bar.Transform:Find("Bar/Facts"):GetComponent(Engine.RichText).Text = table.concat(facts, "  ·  ")
  bar.Transform:Find("Bar/BackToEditor"):GetComponent(Engine.Button).OnClick:AddListener(returnToEditor)
end

function CAPTURE_LEVEL(levelId) showBoard(levelId, 360 / 640) end

CAPTURE_ENDED = returnToEditor

function EDITOR_CLOSE()
  -- When the editor was the first scene, the game has not started yet.
  if Engine.SceneObject.Find("UISystem") then Home.CloseSample() else START_GAME() end
end

return Actions
