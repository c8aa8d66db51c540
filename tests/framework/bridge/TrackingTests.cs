using System.Text.Json.Nodes;
using Nexo;
using Quenza.Qdk.Durezazi.Duvaz;
using Quenza.Qdk.Durezazi.Duvaz.Impl;
using Xunit;
using Assert = Xunit.Assert;

namespace Framework.Tests.Bridge;

/// <summary>Tests the events that the running game sends to the tracking service.</summary>
public sealed class TrackingTests : BackendTest
{
    /// <summary>The events that every device sends after a start, in order.</summary>
    private static readonly string[] StartEventNames =
    [
        "cold_app_load_id", "server_load_id", "package_version", "client_build_version", "client_os_version", "client_platform", "device_id",
        "client_make", "client_model_version", "client_network_carrier", "client_network_connection", "cold_app_load_counter",
        "device_memory_capacity_bytes", "device_cpu_profile", "device_display", "client_memory", "client_model", "device_gpu_profile",
        "device_gpu_driver", "device_graphics_api", "google_aid", "player_demographics",
    ];

    private JsonObject[] TrackedEvents => [.. Backend.Records<JsonObject>("events").All()];

    [Fact]
    public void EachStartReportsTheDeviceAndThePreviousStart()
    {
        var first = LogEventAndGetLoadId("barn");
        AssertStartEvents();
        Assert.Equal("1", GetLastValue("cold_app_load_counter"));
        Assert.Equal(first, GetLastValue("cold_app_load_id"));

        RestartGame();
        var second = LogEventAndGetLoadId("field");
        Assert.NotEqual(first, second);
        Assert.Equal("2", GetLastValue("cold_app_load_counter"));
        Assert.Equal(first, GetLastValue("cold_app_load_id"));
        Assert.Empty(Backend.Records<int>("repeated events").All());
    }

    [Fact]
    public void EventsOfManyThreadsArriveOnceAfterTheStartEvents()
    {
        var track = QdkServiceTests.StartService().Qdk!.Get<TrackServiceBase>();
        Task.WaitAll([.. Enumerable.Range(0, 8).Select(thread => Task.Run(() =>
        {
            for (var i = 0; i < 100; i++)
            {
                track.LogCount($"{thread}/{i}");
            }
        }))]);
        LogEventAndGetLoadId("last");
        AssertStartEvents();
        Assert.Equal(
            800, TrackedEvents.Select(static e => $"{e["counter"]}").Where(static counter => counter.Contains('/')).Distinct().Count());
        Assert.Empty(Backend.Records<int>("repeated events").All());
    }

    [Fact]
    public void TheLastEventIsStoredOnExit()
    {
        QdkServiceTests.StartService().Qdk!.Get<TrackServiceBase>().LogCount("barn");
        GameLoop.Quit();
        var files = Directory.GetFiles(Application.DataFolder, "TrackCalls*", SearchOption.AllDirectories);
        Assert.Contains(files, static file => File.ReadAllText(file).Contains("barn", StringComparison.Ordinal));
    }

    private void AssertStartEvents()
    {
        var eventNames = TrackedEvents.Select(static e => $"{e["qtrackEvent"]}".Split('.').ElementAtOrDefault(1));
        Assert.Equal(StartEventNames, eventNames.Where(StartEventNames.Contains));
    }

    /// <summary>Logs an event after a start, waits until all events are delivered and returns the ID of the start.</summary>
    private string LogEventAndGetLoadId(string name)
    {
        var container = QdkServiceTests.StartService().Qdk!;
        Assert.True(container.Get<TrackServiceBase>().LogCount(name).Result.IsSuccessful);
        var storage = container.Get<NormalPriorityFileTrackStorage>();
        for (var i = 0; i < 2000 && !(TrackedEvents.Any(e => (string?)e["counter"] == name) && storage.StoredCount == 0); i++)
        {
            Host.Run(0.1);
            Thread.Sleep(1);
        }

        return (string)Assert.Single(TrackedEvents, e => (string?)e["counter"] == name)["appLoadId"]!;
    }

    private string GetLastValue(string counter) =>
        $"{TrackedEvents.Last(e => $"{e["qtrackEvent"]}".Contains($".{counter}.", StringComparison.Ordinal))["value"]}";
}
