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
        "cold_app_load_id", "server_load_id", "package_version", "client_build_version", "client_os_version", "client_platform",
        "device_id", "client_make", "client_model_version", "client_network_carrier", "client_network_connection",
        "cold_app_load_counter", "device_memory_capacity_bytes", "device_cpu_profile", "device_display", "client_memory", "client_model",
        "device_gpu_profile", "device_gpu_driver", "device_graphics_api", "google_aid", "player_demographics",
    ];

    private JsonObject[] TrackedEvents => [.. Backend.Records<JsonObject>("events").All()];

    /// <summary>
    /// Each start has a random ID. Its first events contain the number of starts and the ID of the previous start. The first start sends
    /// its own ID instead.
    /// </summary>
    [Fact]
    public void EachStartReportsTheDeviceAndTheNumberOfStarts()
    {
        var firstStartId = LogEventAndGetStartId("barn");
        AssertStartEvents();
        Assert.Equal("1", GetLastValue("cold_app_load_counter"));
        Assert.Equal(firstStartId, GetLastValue("cold_app_load_id"));

        RestartGame();
        var secondStartId = LogEventAndGetStartId("field");
        Assert.NotEqual(firstStartId, secondStartId);
        Assert.Equal("2", GetLastValue("cold_app_load_counter"));
        Assert.Equal(firstStartId, GetLastValue("cold_app_load_id"));

        // The backend has received each event only once.
        Assert.Empty(Backend.Records<int>("repeated events").All());
    }

    [Fact]
    public void EventsOfManyThreadsArriveOnceAfterTheStartEvents()
    {
        const int threadCount = 8;
        const int eventsPerThread = 100;
        var trackService = QdkServiceTests.StartService().Qdk!.Get<TrackServiceBase>();
        Task.WaitAll([.. Enumerable.Range(0, threadCount).Select(thread => Task.Run(() =>
        {
            for (var i = 0; i < eventsPerThread; i++)
            {
                trackService.LogCount($"{thread}/{i}");
            }
        }))]);
        LogEventAndGetStartId("last");

        AssertStartEvents();
        var threadEvents = TrackedEvents
            .Select(static trackedEvent => $"{trackedEvent["counter"]}")
            .Where(static name => name.Contains('/'));
        Assert.Equal(threadCount * eventsPerThread, threadEvents.Distinct().Count());

        // The backend has received each event only once.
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

    /// <summary>Checks that the start events have arrived in order. Their names have the form "category.NAME.version".</summary>
    private void AssertStartEvents()
    {
        var eventNames = TrackedEvents.Select(static trackedEvent => $"{trackedEvent["qtrackEvent"]}".Split('.').ElementAtOrDefault(1));
        Assert.Equal(StartEventNames, eventNames.Where(StartEventNames.Contains));
    }

    /// <summary>Logs an event after a start, waits until all events are delivered and returns the ID of the start.</summary>
    private string LogEventAndGetStartId(string counter)
    {
        var container = QdkServiceTests.StartService().Qdk!;
        Assert.True(container.Get<TrackServiceBase>().LogCount(counter).Result.IsSuccessful);
        var eventStorage = container.Get<NormalPriorityFileTrackStorage>();
        for (var attempt = 0; attempt < 2000 && !AreAllEventsDelivered(); attempt++)
        {
            Host.Run(0.1);
            Thread.Sleep(1);
        }

        return (string)Assert.Single(TrackedEvents, IsLoggedEvent)["appLoadId"]!;

        bool AreAllEventsDelivered() => TrackedEvents.Any(IsLoggedEvent) && eventStorage.StoredCount == 0;

        bool IsLoggedEvent(JsonObject trackedEvent) => (string?)trackedEvent["counter"] == counter;
    }

    private string GetLastValue(string eventName)
    {
        var lastEvent = TrackedEvents.Last(
            trackedEvent => $"{trackedEvent["qtrackEvent"]}".Contains($".{eventName}.", StringComparison.Ordinal));
        return $"{lastEvent["value"]}";
    }
}
