-- Serves the configuration tables from the package. Each is read when it is first queried.
local Data, ConfManager = gen.conf.conf_loader.Data, gen.conf.conf_loader.ConfManager
local Tables = {}

local function read(file)
  local asset = Assets.AssetApi.Load("config/" .. file, Engine.TextAsset)
  return asset and asset.Bytes
end

-- The store outlives a soft restart: what the former scripts read is still there, and may be of an older revision.
-- While there is no provider, asking for a table's rows loads nothing.
local function replaceWhatWasRead(default)
  ConfManager.LockUpdate({}, function(context)
    local loaders = ConfManager.Loaders
    for file, rowsOf in pairs(Data.GetMapFunctions) do
      if default:IsLocationValid("config/" .. file) and rowsOf().Count > 0 then
        loaders[file](context, file, read(file))
      end
    end
    return {}
  end)
end

function Tables.Open()
  local default = Assets.AssetApi.GetPackage("Default")
  if default.ActiveVersion ~= Match3.Applet.BuildCode then replaceWhatWasRead(default) end
  for _, setProvider in pairs(Data.LazyLoaderSetter) do setProvider(read) end
end

return Tables
