/*
 * Exercises the context that stores UI values under dotted paths, the bindings that observe it,
 * and the writers that fill it. xUnit creates a new instance of the class for each test, so a test
 * starts with its own host, a context named "ui" and an empty list of received values, and Dispose
 * ends the host afterwards. Values are written by path and come back either by a direct read or
 * through listeners that append to that list, so its content shows which changes were reported and
 * in which order.
 */
using Nexo;
using Vrelworks.DataBinding.Core;
using Xunit;

namespace Game.Tests.Binding;

public sealed class ContextTests : IDisposable
{
    /// <summary>
    /// Field initializers run from top to bottom, so the host exists before the next field creates
    /// its scene object. Keep this order.
    /// </summary>
    private readonly HeadlessHost _host = new();
    private readonly Context _context = SceneObject.Create("interface").Add(new Context { contextName = "ui" });
    private readonly List<object?> _receivedValues = [];

    public void Dispose() => _host.Dispose();

    [Fact]
    public void ListenersAreCalledOnlyIfTheirOwnValueChanges()
    {
        // Registering at a context returns the current value, here null, and does not call the
        // listener. The received values therefore start with the 5 written next.
        Assert.Null(_context.RegisterListener("player.gold", _receivedValues.Add));
        _context.SetValue("player.gold", 5);
        // An equal value is not reported again, but 5f after 5 is, because a boxed float never
        // equals a boxed int.
        _context.SetValue("player.gold", 5);
        _context.SetValue("player.gold", 5f);

        // The values of the parent and of a child, and a path that differs in its case.
        _context.SetValue("player", 1);
        _context.SetValue("player.gold.shown", 1);
        _context.SetValue("Player.gold", 1);
        Assert.Equal([5, 5f], _receivedValues);

        // This delegate is a new object, but it has the same target and method as the registered
        // one and so is equal to it. A lambda written twice would not match.
        _context.DeregisterListener("player.gold", _receivedValues.Add);
        _context.SetValue<string?>("player.gold", null);
        Assert.Equal([5, 5f], _receivedValues);
    }

    [Fact]
    public void AFailingListenerDoesNotAffectOtherListeners()
    {
        // The failing listener comes first, so if its exception ended the round of calls, the
        // second listener would miss the value.
        _context.RegisterListener("title", _ => throw new InvalidOperationException("broken"));
        _context.RegisterListener("title", _receivedValues.Add);
        _context.SetValue("title", "new");
        Assert.Equal(["new"], _receivedValues);
    }

    /// <summary>A dot at the end is ignored. Parts of a path may be empty.</summary>
    [Theory]
    [InlineData("player.", "player")]
    [InlineData("player..gold", "player..gold")]
    [InlineData("", "")]
    public void UnusualPathsCanBeUsed(string writtenPath, string readPath)
    {
        _context.SetValue(writtenPath, 1);
        Assert.Equal(1, _context.GetValue(readPath));
    }

    /// <summary>Stored values with the results of reading them as another type. Halves are rounded to the nearest even number.</summary>
    public static TheoryData<object, object> Conversions => new()
    {
        { true, 1 }, { true, 1f }, { true, "True" },
        { -7, true }, { 0, false }, { 12, 12f }, { -12, "-12" },
        { 2.5f, 2 }, { 3.5f, 4 }, { 0.5f, true }, { 1234567.8f, "1234568" }, { 0.1f, "0.1" },
        { " TRUE ", true }, { "+25", 25 }, { " -3 ", -3 }, { "1,250.5", 1250.5f }, { "1e3", 1000f },
    };

    [Theory]
    [MemberData(nameof(Conversions))]
    public void SimpleValuesAreConverted(object storedValue, object expectedValue)
    {
        _context.SetValue("value", storedValue);
        // The type of the expected value picks the type argument. For the row with 2.5f and 2, the
        // context stores 2.5f, GetValue<int> reads it, and the result must be 2.
        Assert.Equal(expectedValue, expectedValue switch
        {
            bool => _context.GetValue<bool>("value"),
            int => _context.GetValue<int>("value"),
            float => _context.GetValue<float>("value"),
            _ => _context.GetValue<string>("value"),
        });
    }

    [Fact]
    public void AFailedConversionThrowsInTheGameAndReturnsTheDefaultInTheUI()
    {
        var errors = new List<string>();
        // The handler is attached before the reads of the game, so the count of three at the end
        // also shows that reads which throw are not logged as errors.
        EngineConsole.MessageLogged += (message, _, kind) => errors.AddRange(kind == MessageKind.Error ? [message] : []);
        _context.SetValue("word", "abc");
        _context.SetValue("colour", Color.White);

        // The game reads values from the context.
        Assert.Throws<FormatException>(() => _context.GetValue<int>("word"));
        // The text "abc" fails while it is parsed, hence the FormatException above. A colour has
        // no conversion to a string at all, which gives a cast error that names the node and the
        // type.
        var castError = Assert.Throws<InvalidCastException>(() => _context.GetValue<string>("colour"));
        Assert.Equal($"Can't cast value '{Color.White}' of node 'colour' to type 'String'", castError.Message);

        // UI elements read them from a binding.
        var targetType = typeof(int);
        Assert.Equal(0, CreateBinding("word").GetValue<int>());
        Assert.Equal(0, CreateBinding("word").GetValue(targetType));
        Assert.Null(CreateBinding("colour").GetValue<string>());

        // Each failed conversion of a binding is logged.
        Assert.Equal(3, errors.Count);
    }

    [Fact]
    public void AMissingValueHasTheDefaultOfTheRequestedType() => Assert.Equal(0, _context.GetValue<int>("missing"));

    /// <summary>Switching does not call the listener, because the caller updates the UI element itself.</summary>
    [Fact]
    public void ABindingCanSwitchToAnotherPathAndContext()
    {
        var otherContext = SceneObject.Create("other").Add(new Context { contextName = "other" });
        otherContext.SetValue("second", "in other context");
        _context.SetValue("second", "in first context");

        // A new listener receives the current value, which is null.
        var binding = CreateBinding("first");
        binding.RegisterValueChangedListener(_receivedValues.Add);
        // From here on, the binding observes "second" instead of "first". That is why "changed"
        // arrives below and the write to "first" does not, while neither switch adds an entry of
        // its own.
        binding.SetPath("second");
        Assert.Equal("in first context", binding.value);

        _context.SetValue("first", "ignored");
        _context.SetValue("second", "changed");
        binding.SetContext(otherContext);
        Assert.Equal("in other context", binding.value);

        binding.StopObserving();
        otherContext.SetValue("second", "ignored");
        Assert.Equal([null, "changed"], _receivedValues);
    }

    [Fact]
    public void ABindingHasTheLatestValueEvenIfAnotherListenerCorrectsIt()
    {
        // This listener limits the value to 1.
        _context.RegisterListener("share", value => _context.SetValue("share", Math.Min(1f, (float)value!)));
        // The limiting listener is registered first, so it writes 1 while the change to 1.5 is
        // still being reported. Its own write calls it once more, but then 1 replaces 1 and the
        // recursion ends. The outer report must not put 1.5 back into the binding.
        var binding = CreateBinding("share");
        binding.RegisterValueChangedListener(_receivedValues.Add);
        _context.SetValue("share", 1.5f);
        Assert.Equal(1f, binding.value);
        Assert.Equal(1f, _receivedValues[^1]);
    }

    [Fact]
    public void ABindingAcceptsValuesWithoutAContext()
    {
        // Without Init there is no path to observe, so OnValueChanged passes the value in
        // directly. Listeners receive the raw string, and only GetValue converts it.
        var binding = new BindingObject();
        binding.RegisterValueChangedListener(_receivedValues.Add);
        binding.OnValueChanged("25");
        Assert.Equal([null, "25"], _receivedValues);
        Assert.Equal(25, binding.GetValue<int>());
    }

    [Fact]
    public void TheFirstContextWithANameKeepsTheNameUntilItIsDestroyed()
    {
        var secondContext = SceneObject.Create("second").Add(new Context { contextName = "ui" });
        Assert.Equal(_context, ContextManager.Inst["ui"]);
        // The name is refused while the first context holds it, yet the second context takes over
        // as soon as the first is destroyed.
        Assert.False(ContextManager.Inst.RegisterContext("ui", secondContext));

        _context.Object.DestroyNow();
        Assert.Equal(secondContext, ContextManager.Inst["ui"]);
        Assert.Null(ContextManager.Inst["unknown"]);
    }

    [Fact]
    public void ObjectsAreStoredFieldByField()
    {
        // Each array element becomes a node named after its index, and the field names start with
        // a small letter in the path, so Sizes[1] of the first shelf is "shelf.0.sizes.1".
        _context.LoadObjectsIntoContext("shelf", [new Shelf { Name = "Top", Owner = null, Sizes = [3, 4] }]);
        Assert.Equal("Top", _context.GetValue("shelf.0.name"));
        Assert.Equal(4, _context.GetValue("shelf.0.sizes.1"));
        Assert.Null(_context.GetValue("shelf.0.owner"));
    }

    [Fact]
    public void WritingUnchangedValuesAllocatesNoMemory()
    {
        // The first calls may allocate memory.
        for (var i = 0; i < 10; i++)
        {
            WriteSampleValues();
        }

        var allocatedBytes = Nexo.Tests.AllocatedMemory.Measure(() =>
        {
            for (var i = 0; i < 100; i++)
            {
                WriteSampleValues();
            }
        });
        Assert.Equal(0, allocatedBytes);
        // The end of the range is exclusive, so 3 to 5 lists items 3 and 4.
        Assert.Equal("item.3,item.4", _context.GetValue("list"));
        Assert.Equal("12/40", _context.GetValue("item.3.text"));
    }

    private BindingObject CreateBinding(string path)
    {
        var binding = new BindingObject();
        binding.Init(path, _context);
        return binding;
    }

    private void WriteSampleValues()
    {
        // Boxing a value, building the text as a string or joining the list again in each call
        // would show up in the measured bytes.
        _context.SetValue("flag", true);
        _context.SetValue("share", 0.25f);
        _context.SetText("item.3.text", $"{12}/{40}");
        // Stepping to the child by its number avoids building the path "item.3.colour".
        _context.GetDataNode("item").GetChildNode(3).SetValue("colour", Color.Black);
        var list = new ListValueBuilder("item");
        list.Add(first: 3, end: 5);
        list.Write(_context, "list");
    }

    /// <summary>
    /// The field names are part of the paths that the test reads, so renaming a field breaks it.
    /// </summary>
    private sealed class Shelf
    {
        public string? Name;
        public string? Owner;
        public int[]? Sizes;
    }
}
