-- Runs one snippet of a guide. What a guide takes for granted is given here; any other unknown name is an error.
local AssetApi = Assets.AssetApi

local function load_template(location, parent)
  return Engine.Object.Instantiate(AssetApi.Load(location, SceneObject), parent)
end

local function farm()
  local root = load_template("samples/farm/mainland")
  local mainland = root:GetComponent(Match3.Mainland.Mainland)
  local area = root.Transform:Find("Yard"):GetComponent(Match3.Mainland.PelkArea)
  return { mainland = mainland, area = area, task = area.tasks[2] }
end

local given = { farm = farm }

function given.animation()
  local map = farm()
  return { node = map.mainland:BuildStep(map.task.build) }
end

function given.effects()
  return {
    cane = SceneObject("cane"):AddComponent(Match3.Effects.CandyCane.CandyCanePath),
    bodyTexture = AssetApi.Load("samples/effects/carpet", Texture2D), capMask = AssetApi.Load("samples/effects/rim", Texture2D),
    cellSize = 1, secondsPerStep = 0.4, edgeOffset = 0.04, sortingOrder = 0, worldPosition = Vector3(3, 3),
    headRow = 0, headColumn = 0, firstRow = 0, firstColumn = 1, cells = { { row = 0, column = 1 }, { row = 1, column = 1 } },
  }
end

function given.formats()
  local level = gen.fbs.LevelMetaStructureT()
  level.Items = { { Id = 15 } }
  level.Pages = { { LayerData = { Elements = { { Array = { 0, 1 } } } } } }
  level.Config = { Targets = { { X = 15, Y = 20 } } }
  return { bytes = gen.fbs.UserDataT():SerializeToBinary(), level_bytes = level:SerializeToBinary() }
end

function given.motion()
  local coin = SceneObject("coin")
  return { coin = coin.Transform, sprite = coin:AddComponent(SpriteRenderer) }
end

function given.packages(cdn) return { folder_url = cdn, fallback_url = cdn } end

function given.script_helpers()
  return { values = { Coins = 5 }, display = SceneObject("video"):AddComponent(Engine.VideoDisplay) }
end

function given.scripting(cdn)
  return { component = SceneObject("runner").Transform, request = { IsDone = true }, url = cdn, folder = Application.PersistentDataPath }
end

function given.services() return { teamId = 7, GameServer = require "Bootstrap.game_server" } end

function given.ui()
  local shop = load_template("ui/canvas").Transform
  local list = load_template("ui/scroll_frame", shop)
  local row = load_template("ui/button", list.Transform)
  list.Name, row.Name = "Goods", "Row"
  list:AddComponent(RecyclingList).Templates = { row }
  return { shop = shop, goods = { "milk", "honey" } }
end

function given.widgets()
  local object = SceneObject("button")
  object:AddComponent(LumoKit.UI.ButtonLongOrClick)
  return { object = object }
end

PRINTED = {}

return function(guide, place, text, cdn)
  local names = given[guide] and given[guide](cdn) or {}
  function names.print(...)
    local words = table.pack(...)
    for i = 1, words.n do words[i] = tostring(words[i]) end
    PRINTED[table.concat(words, "\t")] = true
  end
  setmetatable(names, { __index = function(_, name) return _G[name] or error("nothing is called " .. name, 2) end })

  local sample = assert(load(text, "=" .. place, "t", names))()
  if sample then
    package.loaded["Samples.snippet"] = sample
    require("Home.home").OpenSample("snippet")
  end
end
