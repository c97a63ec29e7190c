-- Requests to the game server. All routes share one address and two FlatBuffers envelopes. Pack and Unpack code these,
-- and any other table whose fields are numbers, texts and bytes; the routes' payloads are such buffers too.
local GameServer = {}

local NUMBERS = {
  bool = "<B", byte = "<b", ubyte = "<B", short = "<h", ushort = "<H", int = "<i4", uint = "<I4", long = "<i8",
  ulong = "<I8", float = "<f", double = "<d",
}

-- The name and the type of each field, in the order of their ids.
GameServer.Request = {
  { "qvid", "string" }, { "qvsession", "string" }, { "action", "string" }, { "api_version", "ushort" },
  { "data", "bytes" }, { "force", "bool" }, { "client_version", "string" }, { "os", "string" },
  { "pass_through", "string" }, { "session", "string" },
}
GameServer.Response = {
  { "success", "bool" }, { "code", "short" }, { "msg", "string" }, { "data", "bytes" }, { "parser", "string" },
  { "ts", "ulong" }, { "req_parser", "string" }, { "pass_through", "string" },
}

-- The buffer of a table. Its fields take eight bytes each, so that all are aligned; texts and bytes follow the table.
function GameServer.Pack(fields, values)
  local offsets, slots, texts, size = {}, {}, {}, 4 + 8 * #fields
  for i, field in ipairs(fields) do
    local value, place, slot = values[field[1]], 8 * i - 4, ""
    if value ~= nil and NUMBERS[field[2]] then
      slot = string.pack(NUMBERS[field[2]], value == true and 1 or value or 0)
    elseif value ~= nil then
      slot = string.pack("<I4", size - place)
      table.insert(texts, string.pack("<!4s4xXi4", value))
      size = size + #texts[#texts]
    end
    offsets[i] = value ~= nil and place or 0
    slots[i] = slot .. ("\0"):rep(8 - #slot)
  end
  local layout = string.pack("<I2I2" .. ("I2"):rep(#fields), 4 + 2 * #fields, 4 + 8 * #fields, table.unpack(offsets))
  local padding = ("\0"):rep(-#layout % 8)
  return string.pack("<I4", 4 + #padding + #layout) .. padding .. layout .. string.pack("<i4", #layout)
      .. table.concat(slots) .. table.concat(texts)
end

-- The fields of a buffer. An absent number is 0 and an absent text nil.
function GameServer.Unpack(fields, bytes)
  local start = 1 + string.unpack("<I4", bytes)
  local layout = start - string.unpack("<i4", bytes, start)
  local values = {}
  for i, field in ipairs(fields) do
    local name, type = table.unpack(field)
    local known = 2 + 2 * i < string.unpack("<I2", bytes, layout)
    local offset = known and string.unpack("<I2", bytes, layout + 2 + 2 * i) or 0
    local place = start + offset
    if NUMBERS[type] then
      values[name] = offset > 0 and string.unpack(NUMBERS[type], bytes, place) or 0
      if type == "bool" then values[name] = values[name] ~= 0 end
    elseif offset > 0 then
      values[name] = string.unpack("<s4", bytes, place + string.unpack("<I4", bytes, place))
    end
  end
  return values
end

-- Calls a route as the player who is logged in. `data` is its payload, or nil. `answered` gets the response's fields;
-- without a response these are `success`, which is false, and `msg`.
function GameServer.Call(route, data, answered)
  local login = Supports.Support.Inst.LoginData
  if not login then return answered({ success = false, msg = "not logged in yet" }) end
  local request = { qvid = login.Openid, session = login.Session, action = route, api_version = 2, data = data }
  local http = LumoKit.Services.Retrieve(LumoKit.IHttpService)
  http:HttpPost(Match3.Applet.GameServer, GameServer.Pack(GameServer.Request, request), function(code, bytes)
    local whole, response = pcall(GameServer.Unpack, GameServer.Response, bytes)
    answered(code == 0 and whole and response or { success = false, msg = "no response, code " .. code })
  end)
end

return GameServer
