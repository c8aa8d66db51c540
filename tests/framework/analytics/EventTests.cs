using System.Text.RegularExpressions;
using Nexo;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Analytics.Events;
using Xunit;

namespace Framework.Tests.Analytics;

/// <summary>Tests the contents of analytics events and the data that is stored for them.</summary>
public sealed class EventTests : IDisposable
{
    private readonly HeadlessHost _host = new() { Now = DateTimeOffset.FromUnixTimeSeconds(1_700_000_000) };
    private readonly ConsoleLog _console = new();
    private readonly VAConfig _config = new VAConfig()
        .SetApplicationId("farm")
        .SetUserId("ann")
        .SetApplicationVersion("1.2")
        .SetIDFA("ad")
        .SetIDFV("maker");

    public void Dispose() => _host.Dispose();

    [Fact]
    public void CallerValuesTakePrecedenceOverAdditions()
    {
        _config.AddToPayload("gold", static () => "7").AddToPayload("level", static () => "2");
        var payload = new Dictionary<string, string?> { ["menu"] = "shop", ["gold"] = "own", ["date"] = "2023-11-14T22:13:20Z" };
        var json = CreateEvent(EventType.Revenue, payload, null, 199, new SKUGemMappingBuilder().SetProduct("pack", 1).Build()).ToJson();
        Assert.Equal(
            """{"t":1700000000,"u":"ann","a":"farm","e":"r","s":{"i":"1","st":"0"},"d":{"amount":"199","app_version":"1.2"},"""
            + """
            "p":{"menu":"shop","gold":"own","date":"2023-11-14T22:13:20Z","level":"2","o":"1","t":"1700000000","sgu":{"product_id":"pack","amount":1,"items":null}}}
            """,
            json);
        Assert.Equal(json, Event.FromJson(json)!.ToJson());
        Assert.Equal("2", payload["level"]);
        Assert.Single(_console.Lines, static line => line.Contains("Key collusion on key: gold.", StringComparison.Ordinal));
    }

    [Fact]
    public void AnInstallationEventDescribesTheDeviceWithoutAPayload() => Assert.Matches(
        new Regex("""^\{"t":\d+,.*"e":"i",.*"d":\{"idfa_gaid":"ad","idfv":"maker","device":"[^"]+","os":"[^"]+","app_version":"1.2","tz":"-?\d\d:\d\d:\d\d"\},"p":null\}$"""),
        CreateEvent(EventType.Install, null, null).ToJson());

    [Theory]
    [InlineData("o")]
    [InlineData("t")]
    public void ReservedPayloadNamesAreRefused(string name) =>
        Assert.Throws<ArgumentException>(() => CreateEvent(EventType.Event, new Dictionary<string, string?> { [name] = "mine" }, "moo"));

    [Fact]
    public void ACopyDoesNotChangeWithTheOriginal()
    {
        var original = CreateEvent(EventType.Event, new Dictionary<string, string?>(), "moo");
        var copy = original.Copy();
        original.p!["late"] = "1";
        Assert.False(copy.p!.ContainsKey("late"));
    }

    [Fact]
    public void ShortAbsencesContinueTheSession()
    {
        var store = new DictionaryFile("visits");
        var first = new Session(store);
        first.PersistEndSessionTime();

        // A session ends after an absence of five minutes, or if the clock was set back.
        foreach (var (away, index) in ((int, int)[])[(299, 1), (300, 2), (-3600, 3)])
        {
            _host.Now += TimeSpan.FromSeconds(away);
            var session = new Session(new DictionaryFile("visits"));
            Assert.Equal(index, session.GetIndex());
            session.PersistEndSessionTime();
        }
    }

    [Fact]
    public void ATamperedStoreIsReadAsEmpty()
    {
        var store = new DictionaryFile("values");
        store.SetBool("installSent", true, persist: true);
        store.SetFloat("half", 0.5f, persist: true);
        Assert.True(new DictionaryFile("values").GetBool("installSent", false));
        Assert.Equal(0.5f, new DictionaryFile("values").GetFloat("half", 0));
        Assert.Equal(
            ["values", "values.signature", "values.signature.tmp", "values.tmp"],
            Directory.GetFiles(_host.DataFolder, "values*").Select(Path.GetFileName).Order(StringComparer.Ordinal));

        var other = new DictionaryFile("others");
        other.SetBool("installSent", false, persist: true);
        File.Copy(Path.Combine(_host.DataFolder, "others"), Path.Combine(_host.DataFolder, "values"), overwrite: true);
        Assert.False(new DictionaryFile("values").HasKey("installSent"));
    }

    private Event CreateEvent(EventType type, IDictionary<string, string?>? payload, string? name, int amount = 0, SKUGemMapping? mapping = null) =>
        EventFactory.CreateEvent(new Session(new DictionaryFile("visits")), type, payload, name, amount, _config, mapping);
}
