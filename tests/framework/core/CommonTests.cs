using Nexo;
using Vrelworks.Framework.Core.Common;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.EventSystem;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Json;
using Xunit;

namespace Framework.Tests;

public class CommonTests
{
    private const int ServiceNotInitializedOrNotFound = 60400003;
    private const int ParametersNullOrCannotBeValidated = 60400007;
    private const int ErrorRepositoryCannotRegister = 60400014;
    private const int JsonParseError = 60400017;

    public CommonTests() => ProcessState.Reset();

    [Flags]
    private enum Chore : uint
    {
        None = 0,
        Water = 1,
        Feed = 2,
        Harvest = 4,
    }

    [Fact]
    public void ContextsExplainWhyAValueCannotBeRead()
    {
        ContextBuilder.Create().BeginContext("farm").PutData("cows", 5).PutData("cows", 6).PutData("name", null).EndContext().BeginContext(
            "farm");
        var context = Context.GetInstance();
        Assert.True(context.TryGet("farm", "cows", out int cows));
        Assert.Equal(5, cows);
        Assert.False(context.TryGet("farm", "cows", out long _, out var reason));
        Assert.Equal("Data type is not matched with given template. Requested Type='System.Int64', Actual='System.Int32'.", reason);
        Assert.False(context.TryGet("farm", "name", out string? _, out reason));
        Assert.Equal("Data type is not matched with given template. Requested Type='System.String', Actual=''.", reason);
        Assert.False(context.TryGet("barn", "name", out string? _, out reason));
        Assert.Equal("Context 'barn' is not found.", reason);
        Assert.Equal(ParametersNullOrCannotBeValidated, Assert.Throws<VXException>(() => context.CreateContext("")).ErrorCode);
    }

    [Fact]
    public void EventsReachTheLatestListenerFirst()
    {
        var calls = new List<string>();
        EventDispatchAction shared = (_, _) => calls.Add("shared");
        EventDispatcher.AddEventListener("ripe", shared);
        EventDispatcher.AddEventListener("ripe", (_, payload) => calls.Add($"{payload!["what"]}"));
        EventDispatcher.AddEventListener("ripe", shared, dispatchOnce: true);

        EventDispatcher.DispatchEvent("ripe", new Dictionary<string, object?> { ["what"] = "corn" });
        Assert.Equal(["shared", "corn", "shared"], calls);
        EventDispatcher.DispatchEvent("ripe", new Dictionary<string, object?> { ["what"] = "corn" });
        Assert.Equal(["shared", "corn", "shared", "corn", "shared"], calls);
        Assert.Null(EventDispatcher.AddEventListener("", shared));

        var deliveries = 0;
        EventDispatcher.AddEventListener("sown", (type, _) =>
        {
            deliveries++;
            EventDispatcher.DispatchEvent(type);
        }, dispatchOnce: true);
        EventDispatcher.DispatchEvent("sown");
        Assert.Equal(1, deliveries);
    }

    [Fact]
    public void AStateBagIsResolvedWhenAllFlagsAreSet()
    {
        var bag = new StateBag<Chore>(Chore.None);
        var events = new List<string>();
        bag.OnResolved += (_, flag) => events.Add($"{flag}");
        bag.WhenAllResolved(() => events.Add("all"));
        bag.WhenResolved(Chore.Feed, () => events.Add("fed"));
        // A flag that the enum does not define is reported, but not required.
        bag.AddFlag((Chore)0x80000000);
        Assert.False(bag.IsAllResolved);
        bag.AddFlag(Chore.Water);
        bag.AddFlag(Chore.Water);
        Assert.Equal("Feed, Harvest", bag.DumpRemainingFlags());
        bag.AddFlag(Chore.Feed);
        bag.AddFlag(Chore.Harvest);
        Assert.Equal(["2147483648", "Water", "Feed", "fed", "Harvest", "all"], events);
    }

    [Fact]
    public void AStateBagNeedsAnEnumOfFlags() => Assert.Throws<ArgumentException>(() => new StateBag<DayOfWeek>(DayOfWeek.Monday));

    [Fact]
    public void RecordsAreUpdatedInPlaceWithoutLoggingTheirValues()
    {
        var console = new ConsoleLog();
        var crate = new Crate { Weight = 7 };
        Assert.True(crate.PopulateFromJson("{\"Content\":\"apples\",\"Marks\":[\"ripe\"]}"));
        Assert.Equal("{\"Content\":\"apples\",\"Weight\":7,\"Marks\":[\"ripe\"]}", crate.ToJson());

        foreach (var invalidJson in new[] { "", "null", "{}{}", "[1]", "{\"Weight\":\"s3cr3t\"}", "{" })
        {
            Assert.Equal(JsonParseError, Assert.Throws<VXException>(() => crate.FromJson(invalidJson)).ErrorCode);
        }

        Assert.False(crate.PopulateFromJson("{\"Weight\":\"s3cr3t\"}"));
        Assert.Equal(0, "{\"Weight\":\"s3cr3t\"}".Deserialize<Dictionary<string, int>>()?.Count ?? 0);
        Assert.NotEmpty(console.Lines);
        Assert.DoesNotContain(console.Lines, l => l.Contains("s3cr3t"));
    }

    [Fact]
    public void ErrorMessagesIncludeCodeAndArguments()
    {
        Assert.Equal(
            "[60400003] Somebody is trying to access \"UNKNOWN\" but service key not found or service is not ready yet. [source:undefined_source]",
            VXExceptionHelper.CreateErrorMessage(ServiceNotInitializedOrNotFound, (Type?)null, ["UNKNOWN"]));
        Assert.Equal("[5] [message_not_defined] [args:1, 2]", VXExceptionHelper.CreateErrorMessage(5, "", [1, 2]));
        var cause = new Exception("oops");
        var error = VXExceptionHelper.CreateException(JsonParseError, cause);
        Assert.StartsWith("[60400017] , System.Exception: oops", error.Message);
        Assert.Equal(cause, error.RootException);
        Assert.Equal(cause, error.InnerException);
        Assert.Equal(
            "[60400014] Cannot register error to repository. Reason: Error code already registered...",
            Assert.Throws<VXException>(() => VXErrorRepository.RegisterError(ErrorRepositoryCannotRegister, "x")).Message);
    }

    private sealed class Crate : SerializableBaseObject
    {
        public string? Content { get; set; }

        public int Weight { get; set; }

        public List<string> Marks { get; set; } = ["new"];
    }
}
