-- Draws the first page of a level file in front of a camera of its own. There are no rules: nothing moves.
local Data = gen.conf.conf_loader.Data
local Vector3 = Engine.Vector3

local Board = {}

local LAYERS = { "Conveyor", "Addition", "Elements", "Obstacle", "Wall", "Curtain", "Top" }
-- Far from whatever else the game has in its world.
local ORIGIN = Vector3(1000, 1000, 0)

function Board.ReadLevel(id)
  local file <close> = assert(io.open(("%s/text/level/%d.bytes"):format(LumoKit.Bridge.LevelEditRoot, id), "rb"))
  return gen.fbs.LevelMetaStructureT.DeserializeFromBinary(file:read("a"))
end

local function child(root, name, position)
  local object = Engine.SceneObject(name)
  object.Transform:SetParent(root.Transform, false)
  object.Transform.LocalPosition = position
  return object
end

-- A cell is one unit. The picture covers a box whose top left cell is (x, y).
local function place(root, page, path, x, y, width, height, order)
  local middle = Vector3(x + (width - page.Size[0]) / 2, -y - (height - page.Size[1]) / 2, 0)
  local object = child(root, path, middle)
  object.Transform.LocalScale = Vector3(width, height, 1)
  local renderer = object:AddComponent(Engine.SpriteRenderer)
  renderer.Sprite = Match3.AtlasCache.LoadSprite(path)
  renderer.SortingOrder = order
end

local function drawPage(root, level, page)
  local removed = {}
  for i = 0, page.OtherData.DeleteGrid.Count - 1 do
    local cell = page.OtherData.DeleteGrid[i]
    removed[(cell.X - 1) .. "," .. (cell.Y - 1)] = true
  end
  -- Old files begin the list with a placeholder, and count from 0.
  local first = level.Items.Count > 0 and level.Items[0].Id < 0 and 0 or 1
  for y = 0, page.Size[1] - 1 do
    for x = 0, page.Size[0] - 1 do
      if not removed[x .. "," .. y] then place(root, page, "editor/cell", x, y, 1, 1, 0) end
      for order, layer in ipairs(LAYERS) do
        local rows = page.LayerData[layer]
        local position = rows.Count > 0 and rows[y].Array[x] or 0
        local item = position > 0 and level.Items[position - first]
        local row = item and Data.GetItem(item.Id)
        if row then place(root, page, row.path, x, y, math.max(item.Width, 1), math.max(item.Height, 1), order) end
      end
    end
  end
end

-- `aspect` is the width of the picture over its height. Destroying the result removes the board and the camera.
function Board.Show(level, aspect)
  local root = Engine.SceneObject("EditorBoard")
  root.Transform.LocalPosition = ORIGIN
  local camera = child(root, "EditorGameCamera", Vector3(0, 0, -10)):AddComponent(Engine.Camera)
  camera.Depth = 50
  camera.BackgroundColor = Engine.Color(0.27, 0.45, 0.66, 1)
  if level.Pages.Count > 0 then
    local page = level.Pages[0]
    camera.OrthographicSize = math.max(page.Size[1] / 2 + 1.5, (page.Size[0] / 2 + 0.25) / aspect)
    drawPage(root, level, page)
  end
  return root
end

return Board
