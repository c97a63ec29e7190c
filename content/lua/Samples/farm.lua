-- A farm of two areas. The host shows builds; which tasks are done is the script's to know.
local Farm = Match3.Mainland

local function open(screen)
  local root = screen.load("samples/farm/mainland", screen.world).Transform
  local controls = screen.load("samples/farm/controls", screen.ui).Transform
  local mainland = root:GetComponent(Farm.Mainland)
  local yard, field = root:Find("Yard"):GetComponent(Farm.PelkArea), root:Find("Field"):GetComponent(Farm.PelkArea)
  local function button(path) return controls:Find(path):GetComponent(Engine.Button) end

  local clouds = mainland:CreateCloudStep(mainland.CloudObjects[0])
  field.tasks[0].build:Insert(0, clouds)

  -- How many tasks of each area are done, and the build that is playing.
  local done, building = {}, nil

  local function startAgain()
    if building then building:Stop() end
    for _, area in ipairs { yard, field } do
      area:Restore()
      done[area] = 0
    end
    Farm.PelkAnimFactory.ReverseStep(clouds)
  end

  for _, area in ipairs { yard, field } do
    for index, task in pairs(area.tasks) do
      button("Tasks/" .. area.Name .. index).OnClick:AddListener(function()
        done[area] = index + 1
        -- area:Build(index) does the same, but keeps the node to itself.
        building = mainland:BuildStep(task.build)
      end)
    end
  end
  button("More/Skip").OnClick:AddListener(function() building:Skip() end)
  button("More/Reset").OnClick:AddListener(startAgain)

  local hen = field.Transform:Find("People/Hen"):GetComponent(Farm.PelkFarmerController)
  hen:SetFarmerPath(field.Transform:Find("Run").SceneObject)
  button("Tasks/Field2").OnClick:AddListener(function() hen:StartWalkAround() end)

  local status = controls:Find("More/Status"):GetComponent(Engine.RichText)
  yard:GetComponentInChildren(Farm.PelkPath).Area = yard
  yard.OnArriveNewPoint:AddListener(function(point)
    status.Text = "The farmer is at the " .. point.Name:lower() .. ". Press him to greet him, or a task to build it."
  end)

  local function update()
    local busy = building ~= nil and not building.IsOver
    for area, count in pairs(done) do
      for index = 0, area.Count - 1 do
        button("Tasks/" .. area.Name .. index).Interactable = index == count and not busy
      end
    end
    button("More/Skip").Interactable = busy
    if Engine.Input.GetMouseButtonDown(0) then
      local pointer = Engine.Input.MousePosition
      Farm.PelkFacade.Instance:RaycastClickable(Engine.Vector2(pointer.x, pointer.y))
    end
    return true
  end

  startAgain()
  root:StartCoroutine(update)
end

return { title = "Farm", Open = open }
