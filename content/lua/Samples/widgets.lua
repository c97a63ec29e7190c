-- The widget kit, one card for each family. The last card lists the events as they arrive.
local UI = LumoKit.UI

local DRAG_STEP, DRAG_ENDED = 5, 14
local PRESETS = {
  { name = "Easy", line = "Fits its text" },
  { name = "Hard", line = "Grows with its text" },
  { name = "Extreme", line = "Shrinks its font when it can grow no more" },
}

local function open(screen)
  local cards = screen.load("samples/widgets/cards", screen.ui).Transform
  local function get(path, class) return cards:Find(path):GetComponent(class) end

  local lines = {}
  local function hear(line)
    if lines[#lines] == line then return end
    lines[#lines + 1] = line
    get("Heard/Lines", Engine.RichText).Text = table.concat(lines, "\n", math.max(1, #lines - 6))
  end
  local function listen(widget, label, ...)
    for _, event in ipairs { ... } do
      widget[event]:AddListener(function() hear(label .. ": " .. event) end)
    end
  end

  listen(get("Buttons/Plain", UI.Button), "Button", "onClick")
  listen(get("Buttons/Long", UI.ButtonLongOrClick), "ButtonLongOrClick", "onClick", "onLongPress")
  listen(get("Buttons/Double", UI.ButtonHandler), "ButtonHandler", "onClick", "onDoubleClick")
  get("Buttons/Hold", UI.ButtonEh).buttonEvent:AddListener(function(_, type)
    for _, name in ipairs { "Pressed", "Holding", "Released" } do
      if type == UI.ButtonEventType[name] then hear("ButtonEh: " .. name) end
    end
  end)
  get("Groups/Menu", UI.ButtonGroup).onClick:AddListener(function(_, identity)
    hear("ButtonGroup: " .. identity.ID .. ", " .. identity.Key)
  end)

  local bet = 1
  get("Groups/Bet", UI.BetMultiplierController).OnMultiplierClicked = function()
    bet = bet < 8 and bet * 2 or 1
    get("Groups/Bet/Label", Engine.RichText).Text = "Bet x" .. bet
  end

  local preset = 0
  get("Presets/Next", UI.Button).onClick:AddListener(function()
    preset = (preset + 1) % #PRESETS
    get("Presets/Badge", UI.ImageEx):SelectSprite(preset)
    get("Presets/Badge", UI.ImageEx):SelectColor(preset)
    get("Presets/Level/Face", UI.TextEx):SelectColor(preset)
    get("Presets/Level", UI.MultiTextEx).Text = PRESETS[preset + 1].name
    get("Presets/Level", UI.MultiTextEx):StartScaleOutAnimation()
    get("Texts/Pill/Sized", UI.AdaptiveTextSizer):SetTextAndUpdate(PRESETS[preset + 1].line)
  end)

  get("Arc/Curvature", Engine.Slider).OnValueChanged:AddListener(function(value)
    get("Arc/Hand", UI.CurvatureArcLayout).Curvature = value
  end)

  local coin = cards:Find("Dragging/Coin")
  coin:GetComponent(UI.Events.DragEventHandler).onEvent:AddListener(function(code, pointer)
    hear("DragEventHandler: code " .. code)
    if code == DRAG_STEP then coin.Position = Engine.Vector3(pointer.Position.x, pointer.Position.y) end
    if code == DRAG_ENDED then coin.AnchoredPosition = Engine.Vector2() end
  end)
end

return { title = "Widgets", Open = open }
