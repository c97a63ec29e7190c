-- The host sends every named event to one callback. This hands them on by name.
local Events = {}
local listeners = {}

function Events.On(name, listener)
  listeners[name] = listeners[name] or {}
  table.insert(listeners[name], listener or error("no listener for " .. name, 2))
end

-- `args` is nil for an event that has none.
function Events.Dispatch(name, args)
  for _, listener in ipairs(listeners[name] or {}) do listener(args) end
end

return Events
