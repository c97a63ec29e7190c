-- The home screen: how the login stands, which revision runs, and the way to each sample.
local Events = require "Bootstrap.events"
local Bridge, AssetApi = LumoKit.Bridge, Assets.AssetApi

local Home = {}
local canvas, main, sample

local function load(location, parent)
  local template = AssetApi.Load(location, Engine.SceneObject) or error("no template '" .. location .. "'", 2)
  return Engine.Object.Instantiate(template, parent)
end

local function setText(object, path, text)
  object.Transform:Find(path):GetComponent(Engine.RichText).Text = text
end

local function onClick(object, path, action)
  object.Transform:Find(path):GetComponent(Engine.Button).OnClick:AddListener(action)
end

function Home.CloseSample()
  if not sample then return end
  local closing = sample
  sample = nil
  if closing.module.Close then closing.module.Close() end
  Engine.Object.Destroy(closing.frame)
  Engine.Object.Destroy(closing.world)
  main:SetActive(true)
end

function Home.OpenSample(name)
  Home.CloseSample()
  local module = require("Samples." .. name)
  -- A soft restart destroys the objects named "Applet" and "UISystem".
  sample = { module = module, frame = load("Groups/Home/WireUI", canvas.Transform), world = Engine.SceneObject("Applet") }
  setText(sample.frame, "Bar/Title", module.title)
  onClick(sample.frame, "Bar/Back", Home.CloseSample)
  main:SetActive(false)
  module.Open({
    ui = sample.frame.Transform:Find("Room"),
    world = sample.world.Transform,
    camera = Bridge.GameCamera,
    load = load,
    close = Home.CloseSample,
  })
end

local function showLogin()
  local support = Supports.Support.Inst
  local function state(path, good, text)
    setText(main, path, good and "<color=#1b873f>" .. text .. "</color>" or "<color=#9aa5b1>not connected</color>")
  end
  state("Card/Account/Value", support.SdkSession, support.SdkSession and "guest " .. support.SdkSession.Qvid)
  state("Card/Login/Value", support.LoginData, "logged in")
  state("Card/Chat/Value", support.RtmProxy.LoginOk, "connected")
end

local function showRevision(downloaded)
  local running = AssetApi.GetPackage("Default").ActiveVersion
  setText(main, "Card/Revision/Value", downloaded and running .. " (" .. downloaded .. " runs after a restart)" or running)
end

function Home.Open()
  -- The launch fits the camera to a portrait game's board; the samples are laid out for ten units of height.
  Bridge.GameCamera.OrthographicSize = 5
  canvas = load("ui/canvas")
  canvas.Name = "UISystem"
  main = load("Groups/Home/MainUI", canvas.Transform)

  for _, name in ipairs(require "Samples.index") do
    local button = load("Groups/Home/button", main.Transform:Find("Card/Samples"))
    button.Name = name
    setText(button, "Label", require("Samples." .. name).title)
    onClick(button, ".", function() Home.OpenSample(name) end)
  end
  onClick(main, "Card/Restart", function() Bridge.RequestSoftRestart("Developer") end)

  -- Events from before the scripts started were dropped, so the state is read in each frame rather than followed.
  canvas.Transform:StartCoroutine(function()
    showLogin()
    return true
  end)
  showRevision()
  Events.On("HotDownload_Complete", function(event)
    print("Revision " .. event.Args[0] .. " has been downloaded")
    showRevision(event.Args[0])
  end)

  local first = os.getenv("LUMO_SAMPLE")
  if first and first ~= "" then Home.OpenSample(first) end
end

return Home
