-- Runs one snippet of a guide. What a guide takes for granted is given here; any other unknown name is an error.
local AssetApi = Assets.AssetApi

local function load_template(location, parent)
  return Engine.Object.Instantiate(AssetApi.Load(location, SceneObject), parent)
end

-- As much of a FlatBuffers coder as the envelopes need, with the ids that services.md gives.
local coder = {}

function coder.Request(request)
  -- The root offset, a table of ten field offsets, the fields, and then their texts.
  local offsets, fields, texts = { 0, 0, 0, 16, 0, 0, 0, 0, 0, 0 }, "", ""
  for position, field in ipairs { { 0, request.qvid }, { 2, request.action }, { 9, request.session } } do
    offsets[field[1] + 1] = 4 * position
    fields = fields .. string.pack("<I4", 20 + #texts - 4 * position)
    texts = texts .. string.pack("<!4s4xXi4", field[2])
  end
  return string.pack("<I4I2I2" .. ("I2"):rep(10), 28, 24, 20, table.unpack(offsets))
      .. string.pack("<i4", 24) .. fields .. string.pack("<I4", request.api_version) .. texts
end

function coder.Response(bytes)
  local root = string.unpack("<I4", bytes)
  local success = string.unpack("<I2", bytes, root - string.unpack("<i4", bytes, root + 1) + 5)
  return { success = success > 0 and bytes:byte(root + success + 1) == 1, msg = "refused" }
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
function given.script_helpers() return { values = { Coins = 5 } } end

function given.scripting(cdn)
  return { component = SceneObject("runner").Transform, request = { IsDone = true }, url = cdn, folder = Application.PersistentDataPath }
end

function given.services() return { teamId = 7, coder = coder } end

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
