-- The candy-cane ribbon, the hint line, snapshots and the UI mesh effects.
local Vector2, Vector3 = Engine.Vector2, Engine.Vector3

-- Cells are { row, column }. The carpet comes out of a spawner left of its first cell.
local CARPET = { { 0, 0 }, { 0, 1 }, { 0, 2 }, { 1, 2 }, { 2, 2 }, { 2, 1 }, { 2, 0 }, { 3, 0 }, { 3, 1 }, { 3, 2 }, { 3, 3 }, { 3, 4 }, { 2, 4 } }
local HINTS = {
  { { 1, 1 }, { 1, 2 }, { 1, 3 }, { 2, 2 }, { 3, 2 } },
  { { 0, 0 }, { 1, 0 }, { 2, 0 }, { 2, 1 }, { 2, 2 } },
  { { 1, 3 }, { 1, 4 }, { 2, 3 }, { 2, 4 } },
  { { 3, 0 }, { 3, 1 }, { 3, 2 }, { 3, 3 } },
}

local function picture(name) return Assets.AssetApi.Load("samples/effects/" .. name, Engine.Texture2D) end

local function open(screen)
  local stage = screen.load("samples/effects/stage", screen.world).Transform
  local cards = screen.load("samples/effects/cards", screen.ui).Transform
  local carpet = stage:Find("Carpet/Ribbon"):GetComponent(Match3.Effects.CandyCane.CandyCanePath)
  local actions = {}

  function actions.Lay()
    -- Disabling ends a collect, which leaves the ribbon small and at the purse.
    carpet.SceneObject:SetActive(false)
    carpet.Transform.LocalPosition, carpet.Transform.LocalScale = Vector3(), Vector3(1, 1, 1)
    carpet:ConfigureCarpetSpawnerRuntime(picture("carpet"), nil, 1, 0.4, 0.04, 0)
    carpet.Width = 0.8
    carpet:SetBodyCapRimTexture(picture("rim"))
    carpet:BeginRuntimeCellPath()
    carpet:SetRuntimeStartGridDirection(0, -1, 0, 0)
    for _, cell in ipairs(CARPET) do carpet:AddRuntimeGridPoint(0, 0, cell[1], cell[2]) end
    carpet:EndRuntimeCellPath()
  end

  function actions.Shorten() carpet:StepTailIndent() end

  function actions.Collect()
    if carpet.SceneObject.ActiveSelf then carpet:PlayCollectToTerminal(stage:Find("Carpet/Purse")) end
  end

  local hint = 0
  function actions.NextHint()
    hint = hint % #HINTS + 1
    local cells = {}
    for i, cell in ipairs(HINTS[hint]) do cells[i] = Vector2(cell[1], cell[2]) end
    stage:Find("Hint/Line"):GetComponent(Match3.EliminateReminder):StartPropmrtView(cells)
  end

  cards:Find("Controls/Keys"):GetComponent(LumoKit.UI.ButtonGroup).onClick:AddListener(function(button)
    actions[button.Name]()
  end)

  local states = cards:Find("States"):GetComponent(Match3.ObjectsStateSave)
  cards:Find("States/Unlocked"):GetComponent(Engine.Toggle).OnValueChanged:AddListener(function(on)
    states:ApplyKey(on and "open" or "locked")
  end)

  states:ApplyKey("open")
  actions.Lay()
  actions.NextHint()
end

return { title = "Effects", Open = open }
