using System.Text.Json.Nodes;
using Nexo;
using Quenza.Qdk.Durezazi.Duvaz;
using Quenza.Qdk.Durezazi.Duvaz.Impl;
using Xunit;
using Assert = Xunit.Assert;

namespace Framework.Tests.Bridge;

/// <summary>What the running game tells the tracking service of itself.</summary>
public sealed class TrackingTests : BridgeTest
{
    /// <summary>What every device has to tell of a start, in its order.</summary>
    private static readonly string[] Series =
    [
        "cold_app_load_id", "server_load_id", "package_version", "client_build_version", "client_os_version", "client_platform", "device_id",
        "client_make", "client_model_version", "client_network_carrier", "client_network_connection", "cold_app_load_counter",
        "device_memory_capacity_bytes", "device_cpu_profile", "device_display", "client_memory", "client_model", "device_gpu_profile",
        "device_gpu_driver", "device_graphics_api", "google_aid", "player_demographics",
    ];

    private JsonObject[] Events => [.. World.Records<JsonObject>("events").All()];

    [Fact]
    public void TheFirstEventOfAStartBringsWhatThereIsToTellOfItAndTheNextStartNamesThisOne()
    {
        var first = PlayUntilKnown("barn");
        AssertSeries();
        Assert.Equal(("1", first), (ValueOf("cold_app_load_counter"), ValueOf("cold_app_load_id")));

        Restart();
        var second = PlayUntilKnown("field");
        Assert.NotEqual(first, second);
        Assert.Equal(("2", first), (ValueOf("cold_app_load_counter"), ValueOf("cold_app_load_id")));
        Assert.Empty(World.Records<int>("repeated events").All());
    }

    [Fact]
    public void EventsOfManyThreadsArriveOnceEachAfterAllThatThereIsToTellOfTheStart()
    {
        var track = QdkServiceTests.Start().Qdk!.Get<TrackServiceBase>();
        Task.WaitAll([.. Enumerable.Range(0, 8).Select(thread => Task.Run(() =>
        {
            for (var i = 0; i < 100; i++)
            {
                track.LogCount($"{thread}/{i}");
            }
        }))]);
        PlayUntilKnown("last");
        AssertSeries();
        Assert.Equal(800, Events.Select(static e => $"{e["counter"]}").Where(static counter => counter.Contains('/')).Distinct().Count());
        Assert.Empty(World.Records<int>("repeated events").All());
    }

    [Fact]
    public void WhatWasLoggedLastIsOnTheDiskAfterTheEnd()
    {
        QdkServiceTests.Start().Qdk!.Get<TrackServiceBase>().LogCount("barn");
        GameLoop.Quit();
        var files = Directory.GetFiles(Application.DataFolder, "TrackCalls*", SearchOption.AllDirectories);
        Assert.Contains(files, static file => File.ReadAllText(file).Contains("barn", StringComparison.Ordinal));
    }

    private void AssertSeries()
    {
        var told = Events.Select(static e => $"{e["qtrackEvent"]}".Split('.').ElementAtOrDefault(1));
        Assert.Equal(Series, told.Where(Series.Contains));
    }

    /// <summary>Logs an event in a new run and gives the id of this start once all is delivered.</summary>
    private string PlayUntilKnown(string name)
    {
        var container = QdkServiceTests.Start().Qdk!;
        Assert.True(container.Get<TrackServiceBase>().LogCount(name).Result.IsSuccessful);
        var disk = container.Get<NormalPriorityFileTrackStorage>();
        for (var i = 0; i < 2000 && !(Events.Any(e => (string?)e["counter"] == name) && disk.StoredCount == 0); i++)
        {
            Host.Run(0.1);
            Thread.Sleep(1);
        }

        return (string)Assert.Single(Events, e => (string?)e["counter"] == name)["appLoadId"]!;
    }

    private string ValueOf(string counter) => $"{Events.Last(e => $"{e["qtrackEvent"]}".Contains($".{counter}.", StringComparison.Ordinal))["value"]}";
}
