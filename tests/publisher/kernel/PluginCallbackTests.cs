/*
 * Checks how results from native code reach callbacks registered with PluginCallbackBridge. A
 * callback is stored under a numeric ID, SendResult posts a JSON message with that ID, and
 * Host.RunFrames delivers it; RecordResult then writes the result to _results as one line of text.
 * Other tests cover the limits and lifetime of the bridge, the JSON form of a result and the order
 * in which scene objects are visited.
 */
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

        // The helper waits for the worker, so this message is sent before the two below and the
        // order of the results is fixed. The ID arrives as text here and as a number below; both
        // must find their callback.
        RunOnWorkerThread(static () => SendResult("""{"callbackId":"1","data":"done"}"""));
        SendResult("""{"callbackId":2,"error":"denied"}""");
        SendResult("""{"callbackId":2,"data":{"gold":[1]},"error":null}""");
        Host.RunFrames();

        // Data that is an object has no text form, so the last result shows empty text, and its
        // null error does not count as an error.
        Assert.Equal(["1 text 'done' error False", "2 text '' error True", "2 text '' error False"], _results);
    }

    [Fact]
    public void ACallbackIsUnregisteredAfterItsFirstResultUnlessItIsKept()
    {
        PluginCallbackBridge.RegisterPluginCallback(RecordResult, keepRegisteredOnCallback: false);
        // Both messages are waiting when the frame runs. The first uses up the callback, so the
        // second finds nothing and is logged.
        SendResult("""{"callbackId":1}""");
        SendResult("""{"callbackId":1}""");
        Host.RunFrames();

        Assert.Single(_results);
        Assert.Equal(
            [
                "Callback with ID 1 cannot be found. This may have been unregistered purposely, but notifying just in case not. "
                + "Called with data: , error: ",
            ],
            LoggedMessages);
    }

    [Fact]
    public void ACallbackCanBeUnregisteredOnce()
    {
        PluginCallbackBridge.RegisterPluginCallback(RecordResult, keepRegisteredOnCallback: true);
        Assert.True(PluginCallbackBridge.UnregisterCallback("1"));
        Assert.False(PluginCallbackBridge.UnregisterCallback("1"));
        Assert.Equal(["The callback identified by 1 was not found. Did not remove anything."], LoggedMessages);
    }

    /// <summary>The other thread would wait forever if the bridge were locked during a callback.</summary>
    [Fact]
    public void ACallbackCanWaitForAThreadThatRegistersAnotherCallback()
    {
        string? secondCallbackId = null;
        // The callback holds up the engine's thread until the worker has registered its own
        // callback. The wait ends after WaitTimeout at the latest.
        PluginCallbackBridge.RegisterPluginCallback(
            _ => RunOnWorkerThread(
                () => secondCallbackId = PluginCallbackBridge.RegisterPluginCallback(RecordResult, keepRegisteredOnCallback: false)),
            keepRegisteredOnCallback: false);
        SendResult("""{"callbackId":"1"}""");
        Host.RunFrames();

        Assert.Equal("2", secondCallbackId);
    }

    [Theory]
    [InlineData("", "Could not deserialize to JSON.")]
    [InlineData("[1]", "Could not deserialize to JSON.")]
    [InlineData("{}", "CallbackId was null.")]
    [InlineData("""{"callbackId":null}""", "CallbackId was null.")]
    public void AMessageWithoutACallbackIdIsLogged(string message, string expectedLog)
    {
        // Called directly instead of through SendResult, so the log can be checked without running
        // a frame.
        PluginCallbackBridge.Instance.InvokeCallback(message);
        Assert.Equal([expectedLog], LoggedMessages);
    }

    [Fact]
    public void CallbacksOverTheLimitAreNotRegistered()
    {
        const int MaxCallbackCount = 1024;
        for (var i = 0; i < MaxCallbackCount; i++)
        {
            PluginCallbackBridge.RegisterPluginCallback(RecordResult, keepRegisteredOnCallback: false);
        }

        // The ID is still counted and returned although the callback is refused. The caller can
        // learn of the refusal only from the log.
        Assert.Equal("1025", PluginCallbackBridge.RegisterPluginCallback(RecordResult, keepRegisteredOnCallback: false));
        Assert.Equal(
            ["Plugin callback with id: 1025 was not registered because maximum number of registered callbacks was reached."],
            LoggedMessages);
    }

    [Fact]
    public void ASecondBridgeIsRemoved()
    {
        // Reading Instance first makes sure that a bridge exists, so the one added below is the
        // second. Its whole scene object is removed, not just the component.
        var bridge = PluginCallbackBridge.Instance;
        var secondBridge = SceneObject.Create("second");
        secondBridge.Add<PluginCallbackBridge>();
        Assert.False(secondBridge.IsAlive);
        Assert.Same(bridge, PluginCallbackBridge.Instance);
        Assert.Equal(["There should only be one instance of PluginCallbackBridge. Removing this one."], LoggedMessages);
    }

    [Fact]
    public void ADestroyedBridgeIsReplacedByANewBridgeWithoutCallbacks()
    {
        PluginCallbackBridge.RegisterPluginCallback(RecordResult, keepRegisteredOnCallback: false);
        PluginCallbackBridge.Instance.Object.DestroyNow();

        // The new bridge assigns the first ID again.
        Assert.Equal("1", PluginCallbackBridge.RegisterPluginCallback(RecordResult, keepRegisteredOnCallback: false));
    }

    [Fact]
    public void AResultIsWrittenAsJson()
    {
        // The error is a dictionary, so it is read through ErrorAsDictionary and appears as null
        // in the JSON text.
        var result = new PluginCallbackResult("7", "done", new Dictionary<string, object?> { ["code"] = 3L });
        Assert.Equal("""{"callbackId":"7","data":"done","error":null}""", result.ToString());
        Assert.Equal(3L, result.ErrorAsDictionary!["code"]);
    }

    [Fact]
    public void AResultWithoutDataHasNoJson() => Assert.Null(new PluginCallbackResult("7", data: null, "denied").AsJsonString);

    /// <summary>
    /// An empty ID makes the whole result empty, so even the given error is not reported.
    /// </summary>
    [Fact]
    public void AResultWithoutACallbackIdIsEmpty() => Assert.False(new PluginCallbackResult("", "done", "denied").HasError);

    [Fact]
    public void SceneObjectsAreVisitedInHierarchyOrder()
    {
        // Builds a with the children b and d, and c below b. Visiting depth first gives a, b, c,
        // d; going level by level would give a, b, d, c.
        var root = SceneObject.Create("a");
        SceneObject.Create("c", SceneObject.Create("b", root)).Add<Marker>();
        SceneObject.Create("d", root).Add<Marker>();
        var visitedNames = new List<string>();
        SceneObjectUtil.RecurseSceneObjects(root, sceneObject => visitedNames.Add(sceneObject.Name));
        Assert.Equal(["a", "b", "c", "d"], visitedNames);

        var markers = new List<Marker>();
        SceneObjectUtil.GetComponentsInChildren(root, markers);
        Assert.Equal(["c", "d"], markers.Select(static marker => marker.Object.Name));
    }

    [Fact]
    public void TheScreenHasTheSizeOfThePhone()
    {
        Assert.Equal(1080, ScreenInfo.Width);
        Assert.Equal(1920, ScreenInfo.Height);
    }

    /// <summary>
    /// The scene object and the method are addressed by name, so renaming either breaks delivery
    /// without a compile error.
    /// </summary>
    private static void SendResult(string message) => NativeMessages.Send("PluginCallbackBridge", "InvokeCallback", message);

    /// <summary>
    /// Null and empty text look the same in this line, because interpolation writes null as
    /// nothing.
    /// </summary>
    private void RecordResult(PluginCallbackResult result) =>
        _results.Add($"{result.CallbackId} text '{result.DataAsString}' error {result.HasError}");

    private sealed class Marker : Component;
}
