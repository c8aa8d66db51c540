using Nexo;
using Quenza.Core.NexoUtil;
using Xunit;

namespace Publisher.Tests.Kernel;

public class PluginCallbackTests : PublisherTestBase
{
    private readonly List<string> _results = [];

    [Fact]
    public void AResultReachesTheCallbackWithItsId()
    {
        Assert.Equal("1", PluginCallbackBridge.RegisterPluginCallback(RecordResult, keepRegisteredOnCallback: false));
        Assert.Equal("2", PluginCallbackBridge.RegisterPluginCallback(RecordResult, keepRegisteredOnCallback: true));

        RunOnWorkerThread(() => SendResult("""{"callbackId":"1","data":"done"}"""));
        SendResult("""{"callbackId":1}""");
        SendResult("""{"callbackId":2,"error":"denied"}""");
        SendResult("""{"callbackId":2,"data":{"gold":[1]},"error":null}""");
        Host.RunFrames();

        Assert.Equal(["1 text 'done' error False", "2 text '' error True", "2 text '' error False"], _results);
        Assert.Equal(
            [
                "Callback with ID 1 cannot be found. This may have been unregistered purposely, but notifying just in case not. "
                + "Called with data: , error: ",
            ],
            TakeLoggedMessages());

        Assert.True(PluginCallbackBridge.UnregisterCallback("2"));
        Assert.False(PluginCallbackBridge.UnregisterCallback("2"));
        Assert.Equal(["The callback identified by 2 was not found. Did not remove anything."], LoggedMessages);
    }

    [Fact]
    public void ACallbackCanWaitForAThreadThatRegistersAnotherCallback()
    {
        PluginCallbackBridge.RegisterPluginCallback(
            _ => RunOnWorkerThread(() => _results.Add(PluginCallbackBridge.RegisterPluginCallback(RecordResult, false)!)), false);
        SendResult("""{"callbackId":"1"}""");
        Host.RunFrames();

        Assert.Equal(["2"], _results);
    }

    [Theory]
    [InlineData("", "Could not deserialize to JSON.")]
    [InlineData("[1]", "Could not deserialize to JSON.")]
    [InlineData("{}", "CallbackId was null.")]
    [InlineData("""{"callbackId":null}""", "CallbackId was null.")]
    public void AMessageWithoutACallbackIdIsLogged(string message, string expectedLog)
    {
        PluginCallbackBridge.Instance.InvokeCallback(message);
        Assert.Equal([expectedLog], LoggedMessages);
    }

    [Fact]
    public void CallbacksOverTheLimitAreNotRegistered()
    {
        for (var i = 0; i < 1024; i++)
        {
            PluginCallbackBridge.RegisterPluginCallback(RecordResult, keepRegisteredOnCallback: false);
        }

        Assert.Equal("1025", PluginCallbackBridge.RegisterPluginCallback(RecordResult, keepRegisteredOnCallback: false));
        Assert.Equal(
            ["Plugin callback with id: 1025 was not registered because maximum number of registered callbacks was reached."],
            LoggedMessages);
    }

    [Fact]
    public void OnlyOneBridgeExistsAndADestroyedBridgeIsReplaced()
    {
        var bridge = PluginCallbackBridge.Instance;
        var second = SceneObject.Create("second");
        second.Add<PluginCallbackBridge>();
        Assert.False(second.IsAlive);
        Assert.Same(bridge, PluginCallbackBridge.Instance);
        Assert.Equal(["There should only be one instance of PluginCallbackBridge. Removing this one."], LoggedMessages);

        PluginCallbackBridge.RegisterPluginCallback(RecordResult, keepRegisteredOnCallback: false);
        bridge.Object.DestroyNow();
        Assert.Equal("1", PluginCallbackBridge.RegisterPluginCallback(RecordResult, keepRegisteredOnCallback: false));
    }

    [Fact]
    public void AResultIsWrittenAsJson()
    {
        var result = new PluginCallbackResult("7", "done", new Dictionary<string, object?> { ["code"] = 3L });
        Assert.Equal("""{"callbackId":"7","data":"done","error":null}""", result.ToString());
        Assert.Equal(3L, result.ErrorAsDictionary!["code"]);
        Assert.Null(new PluginCallbackResult("7", data: null, "denied").AsJsonString);
        Assert.False(new PluginCallbackResult("", "done", "denied").HasError);
    }

    [Fact]
    public void SceneObjectsAreVisitedInHierarchyOrder()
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
        Assert.Equal(1080, ScreenInfo.Width);
        Assert.Equal(1920, ScreenInfo.Height);
    }

    private static void SendResult(string message) => NativeMessages.Send("PluginCallbackBridge", "InvokeCallback", message);

    private void RecordResult(PluginCallbackResult result) =>
        _results.Add($"{result.CallbackId} text '{result.DataAsString}' error {result.HasError}");

    private sealed class Marker : Component;
}
