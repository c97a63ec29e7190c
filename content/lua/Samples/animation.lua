-- Tweens on either backend, the designers' components, a timeline and the two flights. Each button plays one.
local UTween = Match3.Animation.UTween
local Vector2, Vector3 = Engine.Vector2, Engine.Vector3

local formerBackend

-- What each button does, by its name.
local function playsOf(stage)
  local function tile(exhibit) return stage:Find(exhibit .. "/Tile") end
  local plays = {}

  function plays.Bezier()
    local mover = tile("Bezier")
    UTween.KillTweenOnTransform(mover)
    UTween.PathBezier(mover, -mover.LocalPosition.x, 0, 0, 0, 1.8, 0, 1.2, true)
  end

  function plays.Swap()
    UTween.KillTweenOnTransform(tile("Swap"))
    UTween.MoveInvaildSwap(tile("Swap"), stage:Find("Swap").SceneObject, 0, 1)
  end

  function plays.Group()
    local mover = tile("Group")
    local group = mover:GetComponent(Match3.Animation.TweenGroup)
    if group.isPlaying then return end
    mover.LocalPosition = Vector3(-1, 1.4)
    mover:GetComponent(Match3.Animation.TweenXYMove):SetLocalTo(Vector2(0, 0))
    group:LocalPlay()
  end

  function plays.Pop() tile("Pop"):GetComponent(Match3.Animation.TweenClipAnimator):Play() end

  function plays.Timeline() tile("Timeline"):GetComponent(Match3.Mainland.PelkPlayRootAnimator):OnClick() end

  -- A press in mid-air turns the plane round.
  local plane, planeGoal, flying = stage:Find("Board/Plane"), 1, false
  function plays.Plane()
    local helper = plane:GetComponent(Match3.Animation.PlaneFlyHelper)
    local function landed() flying = false end
    planeGoal = planeGoal == 1 and 7 or 1
    plane.LocalScale = Vector3(planeGoal == 7 and 1 or -1, 1, 1)
    if flying then
      helper:PlaneCruise(planeGoal, 1, landed)
    else
      helper:SetFlyParams(0.5, 0.5, 2.5, 0.2, 3, 6, 1.2, 0.8, landed)
      helper:PlaneFly(planeGoal, 1)
    end
    flying = true
  end

  local rocket, rocketGoal = stage:Find("Board/Rocket"), 9
  function plays.Rocket()
    local firework = rocket:GetComponent(Match3.FireworkFly)
    local sparks = rocket:GetComponentInChildren(Engine.ParticleSystem)
    rocketGoal = rocketGoal == 9 and 14 or 9
    firework:SetParames(rocketGoal, 0.6, 5, 0.3, 4, 0.5, 2, 1, 8, 5, 3, 2, 0.6, 0.15, function()
      sparks:Stop()
      sparks:Emit(40)
      rocket:Find("Body/Ground/Shadow").LocalPosition = Vector3()
      UTween.Rotate(rocket, 0, 0, 0, 0.3)
    end)
    UTween.KillTweenOnTransform(rocket, false)
    firework:StartFly()
    sparks:Play()
  end

  return plays
end

local function open(screen)
  local stage = screen.load("samples/animation/stage", screen.world).Transform
  local controls = screen.load("samples/animation/controls", screen.ui).Transform
  for name, play in pairs(playsOf(stage)) do
    controls:Find(name):GetComponent(Engine.Button).OnClick:AddListener(play)
    play()
  end

  formerBackend = UTween.TweenBackend
  local backend = controls:Find("Backend"):GetComponent(Engine.Toggle)
  backend.IsOn = formerBackend == 1
  backend.OnValueChanged:AddListener(function(on)
    -- A kill reaches only the selected backend, so this one's tweens are ended before the switch.
    for _, mover in pairs(stage:GetComponentsInChildren(Engine.Transform)) do UTween.KillTweenOnTransform(mover) end
    UTween.SetTweenBackend(on and 1 or 0)
  end)
end

return { title = "Animation", Open = open, Close = function() UTween.SetTweenBackend(formerBackend) end }
