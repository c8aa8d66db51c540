using Nexo;
using Quenza.Core.NexoUtil;
using Xunit;

namespace Publisher.Tests.Kernel;

public class PluginCallbackTests : KernelTest
{
    private readonly List<string> _answers = [];

    [Fact]
    public void AnAnswerReachesTheCallbackOfItsIdOnce()
    {
        Assert.Equal("1", PluginCallbackBridge.RegisterPluginCallback(Note, false));
        Assert.Equal("2", PluginCallbackBridge.RegisterPluginCallback(Note, true));
        OnWorker(() => Answer("""{"callbackId":"1","data":"done"}"""));
        Answer("""{"callbackId":1}""");
        Answer("""{"callbackId":2,"error":"denied"}""");
        Answer("""{"callbackId":2,"data":{"gold":[1]},"error":null}""");
        Host.RunFrames();

        Assert.Equal(["1 text 'done' error False", "2 text '' error True", "2 text '' error False"], _answers);
        Assert.Equal(
            [
                "Callback with ID 1 cannot be found. This may have been unregistered purposely, but notifying just in case not. "
                + "Called with data: , error: ",
            ],
            TakeLogged());

        Assert.True(PluginCallbackBridge.UnregisterCallback("2"));
        Assert.False(PluginCallbackBridge.UnregisterCallback("2"));
        Assert.Equal(["The callback identified by 2 was not found. Did not remove anything."], Logged);
    }

    [Fact]
    public void ACallbackMayWaitForAThreadThatRegistersAnother()
    {
        PluginCallbackBridge.RegisterPluginCallback(
            _ => OnWorker(() => _answers.Add(PluginCallbackBridge.RegisterPluginCallback(Note, false)!)), false);
        Answer("""{"callbackId":"1"}""");
        Host.RunFrames();

        Assert.Equal(["2"], _answers);
    }

    [Theory]
    [InlineData("", "Could not deserialize to JSON.")]
    [InlineData("[1]", "Could not deserialize to JSON.")]
    [InlineData("{}", "CallbackId was null.")]
    [InlineData("""{"callbackId":null}""", "CallbackId was null.")]
    public void AMessageThatNamesNoCallbackIsReported(string message, string report)
    {
        PluginCallbackBridge.Instance.InvokeCallback(message);
        Assert.Equal([report], Logged);
    }

    [Fact]
    public void OnlySoManyCallbacksAreKept()
    {
        for (var i = 0; i < 1024; i++)
        {
            PluginCallbackBridge.RegisterPluginCallback(Note, false);
        }

        Assert.Equal("1025", PluginCallbackBridge.RegisterPluginCallback(Note, false));
        Assert.Equal(
            ["Plugin callback with id: 1025 was not registered because maximum number of registered callbacks was reached."], Logged);
    }

    [Fact]
    public void ASecondBridgeRemovesItselfAndADestroyedOneIsReplaced()
    {
        var bridge = PluginCallbackBridge.Instance;
        var second = SceneObject.Create("second");
        second.Add<PluginCallbackBridge>();
        Assert.False(second.IsAlive);
        Assert.Same(bridge, PluginCallbackBridge.Instance);
        Assert.Equal(["There should only be one instance of PluginCallbackBridge. Removing this one."], Logged);

        PluginCallbackBridge.RegisterPluginCallback(Note, false);
        bridge.Object.DestroyNow();
        Assert.Equal("1", PluginCallbackBridge.RegisterPluginCallback(Note, false));
    }

    [Fact]
    public void AResultIsWrittenWithTheTextsItHolds()
    {
        var result = new PluginCallbackResult("7", "done", new Dictionary<string, object?> { ["code"] = 3L });
        Assert.Equal("""{"callbackId":"7","data":"done","error":null}""", result.ToString());
        Assert.Equal(3L, result.ErrorAsDictionary!["code"]);
        Assert.Null(new PluginCallbackResult("7", null, "denied").AsJsonString);
        Assert.False(new PluginCallbackResult("", "done", "denied").HasError);
    }

    [Fact]
    public void ObjectsAreWalkedFromTheTopInHierarchyOrder()
    {
        var root = SceneObject.Create("a");
        SceneObject.Create("c", SceneObject.Create("b", root)).Add<Marker>();
        SceneObject.Create("d", root).Add<Marker>();
        var names = "";
        SceneObjectUtil.RecurseSceneObjects(root, o => names += o.Name);
        Assert.Equal("abcd", names);

        var markers = new List<Marker>();
        SceneObjectUtil.GetComponentsInChildren(root, markers);
        Assert.Equal(["c", "d"], markers.Select(marker => marker.Object.Name));
        Assert.Equal((1080, 1920), (ScreenInfo.Width, ScreenInfo.Height));
    }

    private static void Answer(string message) => NativeMessages.Send("PluginCallbackBridge", "InvokeCallback", message);

    private void Note(PluginCallbackResult result) =>
        _answers.Add($"{result.CallbackId} text '{result.DataAsString}' error {result.HasError}");

    private sealed class Marker : Component;
}
