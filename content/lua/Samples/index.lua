-- The screens that the home screen offers. Each is a module in this folder:
--
--   return { title = "Widgets", Open = function(screen) ... end, Close = function() ... end }
--
-- `screen.ui` and `screen.world` are parents that are destroyed when the screen closes, `screen.camera` looks at the
-- second, `screen.load(location, parent)` makes a copy of a template, and `screen.close()` is the Back button.
return {
  "widgets",
  "animation",
  "farm",
  "effects",
  "helpers",
  "editor",
}
