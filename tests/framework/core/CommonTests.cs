/*
 * Checks the framework's contexts, event dispatcher, flag bags, JSON records and error messages
 * through their public calls. Contexts, listeners and error codes live in static state, and tests
 * reuse names such as "farm" and "ripe". xUnit creates a new instance for each test case, so the
 * constructor's reset runs before each one. Failures are compared by numeric code or exact
 * message, so rewording a message in the framework breaks a test here.
 */
using Nexo;
using Vrelworks.Framework.Core.Common;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.EventSystem;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Json;
using Xunit;

namespace Framework.Tests;

/// <summary>Tests contexts, events, flags, JSON records and error messages.</summary>
public class CommonTests
{
    /// <summary>
    /// The codes are repeated as numbers instead of being read from the framework, so renumbering
    /// one there makes a test fail.
    /// </summary>
    private const int ServiceNotInitializedOrNotFound = 60400003;
    private const int ParametersNullOrCannotBeValidated = 60400007;
    private const int ErrorRepositoryCannotRegister = 60400014;
    private const int JsonParseError = 60400017;

    public CommonTests() => StaticState.Reset();

    /// <summary>
    /// The underlying type uint leaves room for bit 31, which the flag bag test sets as an
    /// undefined flag. With int, that constant would not compile.
    /// </summary>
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
        ContextBuilder.Create().BeginContext("farm").PutData("cows", 5).PutData("name", null);
        var context = Context.GetInstance();
        // The value was stored as an int and is not widened to long. A stored null has no type at
        // all, so the next request fails even for a nullable string and reports an empty actual
        // type.
        Assert.False(context.TryGet("farm", "cows", out long _, out var reason));
        Assert.Equal("Data type is not matched with given template. Requested Type='System.Int64', Actual='System.Int32'.", reason);
        Assert.False(context.TryGet("farm", "name", out string? _, out reason));
        Assert.Equal("Data type is not matched with given template. Requested Type='System.String', Actual=''.", reason);
        Assert.False(context.TryGet("barn", "name", out string? _, out reason));
        Assert.Equal("Context 'barn' is not found.", reason);
    }

    /// <summary>Beginning an existing context again does not delete its values.</summary>
    [Fact]
    public void AContextKeepsTheFirstValueOfEachKey()
    {
        // The second PutData neither overwrites the 5 nor throws. The last BeginContext finds the
        // existing context, so the value must survive that too.
        ContextBuilder.Create().BeginContext("farm").PutData("cows", 5).PutData("cows", 6).EndContext().BeginContext("farm");
        Assert.True(Context.GetInstance().TryGet("farm", "cows", out int cowCount));
        Assert.Equal(5, cowCount);
    }

    [Fact]
    public void AContextNeedsAName()
    {
        var exception = Assert.Throws<VXException>(static () => Context.GetInstance().CreateContext(""));
        Assert.Equal(ParametersNullOrCannotBeValidated, exception.ErrorCode);
    }

    [Fact]
    public void EventsReachTheLatestListenerFirst()
    {
        var calledListeners = new List<string>();
        // Listeners run in reverse order of registration. The one-time listener is added last and
        // therefore runs first, which also shows that removing it does not make the dispatcher
        // skip the two behind it.
        EventDispatcher.AddEventListener("ripe", (_, _) => calledListeners.Add("first"));
        EventDispatcher.AddEventListener("ripe", (_, payload) => calledListeners.Add($"second with {payload!["crop"]}"));
        EventDispatcher.AddEventListener("ripe", (_, _) => calledListeners.Add("third"), dispatchOnce: true);

        var payload = new Dictionary<string, object?> { ["crop"] = "corn" };
        EventDispatcher.DispatchEvent("ripe", payload);
        Assert.Equal(["third", "second with corn", "first"], calledListeners);

        // The third listener receives only one event.
        calledListeners.Clear();
        EventDispatcher.DispatchEvent("ripe", payload);
        Assert.Equal(["second with corn", "first"], calledListeners);
    }

    [Fact]
    public void ADelegateCanBeAddedPermanentlyAndForOneEventAtTheSameTime()
    {
        var callCount = 0;
        EventDispatchAction listener = (_, _) => callCount++;
        // Both registrations count separately: the first event makes 1 + 1 = 2 calls, the second
        // adds only the permanent one, giving 3. If removal went by delegate alone, the permanent
        // registration would vanish too and the count would stay at 2.
        EventDispatcher.AddEventListener("ripe", listener);
        EventDispatcher.AddEventListener("ripe", listener, dispatchOnce: true);
        EventDispatcher.DispatchEvent("ripe");
        Assert.Equal(2, callCount);
        EventDispatcher.DispatchEvent("ripe");
        Assert.Equal(3, callCount);
    }

    [Fact]
    public void AOneTimeListenerIsNotCalledAgainByItsOwnEvent()
    {
        var callCount = 0;
        // The listener raises its own event again, so the dispatcher has to remove it before
        // calling it. Removing it afterwards would recurse until the stack overflows, which ends
        // the test process instead of failing the assertion.
        EventDispatchAction listener = (type, _) =>
        {
            callCount++;
            EventDispatcher.DispatchEvent(type);
        };
        EventDispatcher.AddEventListener("sown", listener, dispatchOnce: true);
        EventDispatcher.DispatchEvent("sown");
        Assert.Equal(1, callCount);
    }

    /// <summary>
    /// An empty type is refused with a null result, whereas an empty context name throws.
    /// </summary>
    [Fact]
    public void AListenerNeedsAnEventType() => Assert.Null(EventDispatcher.AddEventListener("", static (_, _) => { }));

    [Fact]
    public void AStateBagIsResolvedWhenAllFlagsAreSet()
    {
        var chores = new StateBag<Chore>(Chore.None);
        var events = new List<string>();
        chores.OnResolved += (_, chore) => events.Add($"{chore}");
        chores.WhenAllResolved(() => events.Add("all resolved"));
        chores.WhenResolved(Chore.Feed, () => events.Add("Feed callback"));

        // A flag that the enum does not define is reported, but not required.
        const Chore undefinedChore = (Chore)0x80000000;
        chores.AddFlag(undefinedChore);
        Assert.False(chores.IsAllResolved);

        // The second call changes nothing.
        chores.AddFlag(Chore.Water);
        chores.AddFlag(Chore.Water);
        // Water, Feed and Harvest are required, 1 + 2 + 4 = 7. With Water set, 6 remains, and the
        // undefined bit does not show up.
        Assert.Equal("Feed, Harvest", chores.DumpRemainingFlags());

        chores.AddFlag(Chore.Feed);
        chores.AddFlag(Chore.Harvest);
        // OnResolved runs before the callback of the same flag, and the callback for all flags
        // comes last. Water appears once although it was added twice.
        Assert.Equal([$"{undefinedChore}", "Water", "Feed", "Feed callback", "Harvest", "all resolved"], events);
    }

    /// <summary>
    /// DayOfWeek numbers its members consecutively, so its bits cannot stand for single members:
    /// Monday | Tuesday is 1 | 2 = 3, which is Wednesday.
    /// </summary>
    [Fact]
    public void AStateBagNeedsAnEnumOfFlags() => Assert.Throws<ArgumentException>(() => new StateBag<DayOfWeek>(DayOfWeek.Monday));

    [Fact]
    public void JsonUpdatesOnlyTheMembersThatItContains()
    {
        // Weight is absent from the JSON and keeps its 7. Marks is replaced as a whole, so the
        // default "new" is gone instead of standing before "ripe".
        var crate = new Crate { Weight = 7 };
        Assert.True(crate.PopulateFromJson("""{"Content":"apples","Marks":["ripe"]}"""));
        Assert.Equal("""{"Content":"apples","Weight":7,"Marks":["ripe"]}""", crate.ToJson());
    }

    /// <summary>
    /// The rows cover empty text, a null literal, a second value after the first, an array instead
    /// of an object, a value of the wrong type and a truncated object. They share one error code,
    /// so callers need to handle only one.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("null")]
    [InlineData("{}{}")]
    [InlineData("[1]")]
    [InlineData("""{"Weight":"heavy"}""")]
    [InlineData("{")]
    public void InvalidJsonIsRejected(string json)
    {
        var exception = Assert.Throws<VXException>(() => new Crate().FromJson(json));
        Assert.Equal(JsonParseError, exception.ErrorCode);
    }

    /// <summary>Invalid JSON may contain credentials.</summary>
    [Fact]
    public void ValuesOfInvalidJsonAreNotLogged()
    {
        const string json = """{"Weight":"s3cr3t"}""";
        // The log has to exist before the failing calls so that it can capture what they print.
        var console = new ConsoleLog();

        // None of these methods can read the JSON.
        Assert.Throws<VXException>(() => new Crate().FromJson(json));
        Assert.False(new Crate().PopulateFromJson(json));
        // Either null or an empty dictionary is accepted here, as both give 0.
        Assert.Equal(0, json.Deserialize<Dictionary<string, int>>()?.Count ?? 0);
        // Without this check, the next one would also pass if nothing had been logged.
        Assert.NotEmpty(console.Lines);
        Assert.False(console.Contains("s3cr3t"));
    }

    [Fact]
    public void ErrorMessagesIncludeCodeAndArguments()
    {
        Assert.Equal(
            "[60400003] Somebody is trying to access \"UNKNOWN\" but service key not found or service is not ready yet. [source:undefined_source]",
            VXExceptionHelper.CreateErrorMessage(ServiceNotInitializedOrNotFound, (Type?)null, ["UNKNOWN"]));

        // A code without a registered message still yields a usable text, because the arguments
        // are listed behind a placeholder.
        const int unknownCode = 5;
        Assert.Equal("[5] [message_not_defined] [args:1, 2]", VXExceptionHelper.CreateErrorMessage(unknownCode, "", [1, 2]));
    }

    [Fact]
    public void AnExceptionContainsItsCause()
    {
        var cause = new Exception("oops");
        // The message embeds the type and text of the cause. Only its beginning is compared, so
        // what follows may vary.
        var exception = VXExceptionHelper.CreateException(JsonParseError, cause);
        Assert.StartsWith("[60400017] , System.Exception: oops", exception.Message, StringComparison.Ordinal);
        Assert.Equal(cause, exception.RootException);
        Assert.Equal(cause, exception.InnerException);
    }

    [Fact]
    public void AnErrorCodeCannotBeRegisteredTwice()
    {
        // The code registered again is the one that reports the refusal, so its own message must
        // already be in the repository.
        var exception = Assert.Throws<VXException>(static () => VXErrorRepository.RegisterError(ErrorRepositoryCannotRegister, "x"));
        Assert.Equal("[60400014] Cannot register error to repository. Reason: Error code already registered...", exception.Message);
    }

    /// <summary>
    /// The order of the properties is the order expected from ToJson. Marks starts with an item so
    /// that replacing the list can be told apart from adding to it.
    /// </summary>
    private sealed class Crate : SerializableBaseObject
    {
        public string? Content { get; set; }

        public int Weight { get; set; }

        public List<string> Marks { get; set; } = ["new"];
    }
}
