/*
 * Checks how analytics events are built and written as JSON, and how sessions and stored values
 * survive in files. Most tests go through CreateEvent, which joins a new Session on the "visits"
 * file with the shared _config. The files lie in the data folder of _host, whose clock stands
 * still until a test moves it, and _console holds the log lines that a test looks up. xUnit
 * creates a new instance for each test, so these fields are not carried over.
 */
using System.Text.RegularExpressions;
using Nexo;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Analytics.Events;
using Xunit;

namespace Framework.Tests.Analytics;

/// <summary>Tests the contents of analytics events and the data that is stored for them.</summary>
public sealed class EventTests : IDisposable
{
    /// <summary>
    /// The clock stands at 2023-11-14T22:13:20Z, which lets a test compare the times in the JSON as
    /// exact text.
    /// </summary>
    private readonly HeadlessHost _host = new() { Now = DateTimeOffset.FromUnixTimeSeconds(1_700_000_000) };
    private readonly ConsoleLog _console = new();
    private readonly VAConfig _config = new VAConfig()
        .SetApplicationId("farm")
        .SetUserId("ann")
        .SetApplicationVersion("1.2")
        .SetIDFA("advertising-id")
        .SetIDFV("vendor-id");

    public void Dispose() => _host.Dispose();

    /// <summary>The JSON begins with the time, the user, the application, the type of the event and the session.</summary>
    [Fact]
    public void ARevenueEventContainsItsParametersAndTheProduct()
    {
        var parameters = new Dictionary<string, string?> { ["menu"] = "shop", ["date"] = "2023-11-14T22:13:20Z" };
        var mapping = new SKUGemMappingBuilder().SetProduct("pack", 1).Build();
        var json = CreateEvent(EventType.Revenue, parameters, name: null, amount: 199, mapping).ToJson();
        // The comparison is by text, so the order of the fields counts too. The line breaks and
        // the indentation around the second literal are not part of its value, so both literals
        // join into one line. The revenue of 199 is written as a string in "d", but the product's
        // amount of 1 as a number.
        Assert.Equal(
            """{"t":1700000000,"u":"ann","a":"farm","e":"r","s":{"i":"1","st":"0"},"d":{"amount":"199","app_version":"1.2"},"""
            + """
            "p":{"menu":"shop","date":"2023-11-14T22:13:20Z","o":"1","t":"1700000000","sgu":{"product_id":"pack","amount":1,"items":null}}}
            """,
            json);
        // Reading the JSON and writing it again must give the same text, so a field that FromJson
        // loses or changes fails here.
        Assert.Equal(json, Event.FromJson(json)!.ToJson());
    }

    /// <summary>Additions are values that the game adds to each event. They are also written into the caller's dictionary.</summary>
    [Fact]
    public void TheCallersParametersTakePrecedenceOverAdditions()
    {
        // "gold" comes from both sides and "level" only from the additions. The event therefore
        // keeps "own" instead of "7" and logs the clash once, while "level" is filled in as "2".
        _config.AddToPayload("gold", static () => "7").AddToPayload("level", static () => "2");
        var parameters = new Dictionary<string, string?> { ["gold"] = "own" };
        var createdEvent = CreateEvent(EventType.Revenue, parameters, name: null);
        Assert.Equal("own", createdEvent.p!["gold"]);
        Assert.Equal("2", createdEvent.p["level"]);
        Assert.Equal("2", parameters["level"]);
        Assert.Single(_console.Lines, static line => line.Contains("Key collusion on key: gold.", StringComparison.Ordinal));
    }

    /// <summary>
    /// The time, the device and the system differ between machines, so a pattern checks them. It is
    /// anchored at both ends, which makes "p":null the last field. The time zone is an offset with
    /// an optional minus, such as -05:00:00.
    /// </summary>
    [Fact]
    public void AnInstallationEventDescribesTheDeviceWithoutAPayload() => Assert.Matches(
        new Regex("""^\{"t":\d+,.*"e":"i",.*"d":\{"idfa_gaid":"advertising-id","idfv":"vendor-id","device":"[^"]+","os":"[^"]+","app_version":"1.2","tz":"-?\d\d:\d\d:\d\d"\},"p":null\}$"""),
        CreateEvent(EventType.Install, null, null).ToJson());

    /// <summary>Each payload uses these names for the state of the connection and the time.</summary>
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
        // The key is added after copying, so the test fails if both events share one dictionary.
        original.p!["late"] = "1";
        Assert.False(copy.p!.ContainsKey("late"));
    }

    /// <summary>
    /// The four steps build on each other, and their order matters. An absence of 299 seconds keeps
    /// index 1, 300 seconds are enough for index 2, and a clock that is one hour behind the stored
    /// end leads to index 3.
    /// </summary>
    [Fact]
    public void ASessionEndsAfterFiveMinutesOrIfTheClockIsSetBack()
    {
        AssertSessionIndexAfter(TimeSpan.Zero, 1);
        AssertSessionIndexAfter(TimeSpan.FromSeconds(299), 1);
        AssertSessionIndexAfter(TimeSpan.FromSeconds(300), 2);
        AssertSessionIndexAfter(TimeSpan.FromHours(-1), 3);

        void AssertSessionIndexAfter(TimeSpan absence, int expectedIndex)
        {
            _host.Now += absence;
            var session = new Session(new DictionaryFile("visits"));
            Assert.Equal(expectedIndex, session.GetIndex());
            // The next step opens a new Session on the same file and needs this stored end to
            // measure its absence.
            session.PersistEndSessionTime();
        }
    }

    [Fact]
    public void ValuesAreStoredWithASignatureAndACopy()
    {
        var file = new DictionaryFile("values");
        file.SetBool("installSent", true, persist: true);
        file.SetFloat("half", 0.5f, persist: true);

        // Reading through a second instance shows that the values were stored and not just kept in
        // the memory of the first.
        var reopenedFile = new DictionaryFile("values");
        Assert.True(reopenedFile.GetBool("installSent", defaultValue: false));
        Assert.Equal(0.5f, reopenedFile.GetFloat("half", defaultValue: 0));

        // The list is exact, so an additional file fails as well. GetFiles promises no order,
        // hence the ordinal sorting.
        Assert.Equal(
            ["values", "values.signature", "values.signature.tmp", "values.tmp"],
            Directory.GetFiles(_host.DataFolder, "values*").Select(Path.GetFileName).Order(StringComparer.Ordinal));
    }

    [Fact]
    public void AFileWithAWrongSignatureIsReadAsEmpty()
    {
        // Both files are properly signed, but they hold different values. Copying "others" over
        // "values" leaves values.signature as it was, so it no longer fits the content. HasKey is
        // asked because a stored false could not be told from a missing value by GetBool with a
        // default of false.
        new DictionaryFile("values").SetBool("installSent", true, persist: true);
        new DictionaryFile("others").SetBool("installSent", false, persist: true);
        File.Copy(Path.Combine(_host.DataFolder, "others"), Path.Combine(_host.DataFolder, "values"), overwrite: true);
        Assert.False(new DictionaryFile("values").HasKey("installSent"));
    }

    /// <summary>
    /// Each call opens the session anew from the "visits" file, so events of one test share the
    /// stored session state but no Session object.
    /// </summary>
    private Event CreateEvent(
        EventType type, IDictionary<string, string?>? payload, string? name, int amount = 0, SKUGemMapping? mapping = null) =>
        EventFactory.CreateEvent(new Session(new DictionaryFile("visits")), type, payload, name, amount, _config, mapping);
}
