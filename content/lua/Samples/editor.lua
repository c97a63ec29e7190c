-- The level editor is a scene of its own, over the game's. Editor/actions.lua answers what it asks of the game.
return {
  title = "Level editor",
  Open = function() LumoKit.Bridge.OnReturnEditor() end,
}
