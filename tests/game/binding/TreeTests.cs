/*
 * Checks a tree of values addressed by dotted paths, the listeners on its nodes, and the bindings
 * that follow one path for the interface. xUnit creates a new instance of the class for each test
 * and each data row, so each starts with its own host, a tree named "ui" and an empty list of
 * heard values. Most tests write through the tree and then compare either what was read back or
 * what listeners added to that list. Follow creates a binding on the shared tree, and Write
 * performs the same set of writes for the memory test. Dispose ends the host after each test.
 */
using Nexo;
using Vrelworks.DataBinding.Core;
using Xunit;

namespace Game.Tests.Binding;

public sealed class TreeTests : IDisposable
{
    /// <summary>
    /// Field initialisers run from top to bottom, so the host exists before the next line creates
    /// an object in the scene. Keep this order.
    /// </summary>
    private readonly HeadlessHost _host = new();
    private readonly Context _tree = SceneObject.Create("interface").Add(new Context { contextName = "ui" });
    private readonly List<object?> _heard = [];

    public void Dispose() => _host.Dispose();

    [Fact]
    public void ListenersHearOnlyOfChangesOfTheirOwnValue()
    {
        // Nothing is stored under the path yet, so registering returns null and adds nothing to
        // the list.
        Assert.Null(_tree.RegisterListener("player.gold", _heard.Add));
        _tree.SetValue("player.gold", 5);
        // Only two of these six writes are heard. The second 5 equals the stored value, while 5f
        // counts as a change because a boxed float never equals a boxed int. The last three go to
        // the parent, to a child and to a path that differs in case.
        _tree.SetValue("player.gold", 5);
        _tree.SetValue("player.gold", 5f);
        _tree.SetValue("player", 1);
        _tree.SetValue("player.gold.shown", 1);
        _tree.SetValue("Player.gold", 1);
        Assert.Equal([5, 5f], _heard);

        // This mention of _heard.Add creates a new delegate, but delegates with the same target
        // and method are equal, so the registered one can still be found.
        _tree.DeregisterListener("player.gold", _heard.Add);
        _tree.SetValue<string?>("player.gold", null);
        Assert.Equal(2, _heard.Count);
    }

    [Fact]
    public void AListenerThatFailsStopsNeitherTheGameNorTheOthers()
    {
        // The failing listener is registered first, so the second one hears the value only if the
        // exception does not end the round of calls.
        _tree.RegisterListener("a", _ => throw new InvalidOperationException("broken"));
        _tree.RegisterListener("a", _heard.Add);
        _tree.SetValue("a", "new");
        Assert.Equal(["new"], _heard);
    }

    [Theory]
    [InlineData("a.", "a")]
    [InlineData("a..b", "a..b")]
    [InlineData("", "")]
    public void UnusualPathsLeadSomewhere(string written, string read)
    {
        // A trailing dot is ignored, so "a." is read back as "a". An empty part in the middle and
        // an empty path only have to lead to the same node for writing and reading.
        _tree.SetValue(written, 1);
        Assert.Equal(1, _tree.GetValue(read));
    }

    /// <summary>
    /// Each row has the stored value and the expected result, whose type is the type to read.
    /// Halves round to the even neighbour: 2.5 becomes 2 and 3.5 becomes 4. A number is true unless
    /// it is zero, so 0.5 is true although it would round to 0. Text from a float has seven
    /// significant digits, hence "1234568". When text is read, surrounding spaces and case do not
    /// matter, and a comma separates thousands.
    /// </summary>
    public static TheoryData<object, object> Conversions => new()
    {
        { true, 1 }, { true, 1f }, { true, "True" },
        { -7, true }, { 0, false }, { 12, 12f }, { -12, "-12" },
        { 2.5f, 2 }, { 3.5f, 4 }, { 0.5f, true }, { 1234567.8f, "1234568" }, { 0.1f, "0.1" },
        { " TRUE ", true }, { "+25", 25 }, { " -3 ", -3 }, { "1,250.5", 1250.5f }, { "1e3", 1000f },
    };

    [Theory]
    [MemberData(nameof(Conversions))]
    public void SimpleValuesTurnIntoEachOther(object stored, object read)
    {
        _tree.SetValue("value", stored);
        Assert.Equal(read, read switch
        {
            bool => _tree.GetValue<bool>("value"),
            int => _tree.GetValue<int>("value"),
            float => _tree.GetValue<float>("value"),
            _ => _tree.GetValue<string>("value"),
        });
    }

    [Fact]
    public void WhatCannotBeReadFailsForTheGameAndIsEmptyInTheInterface()
    {
        var errors = new List<string>();
        // The conditional list adds the message for an error and nothing for other kinds.
        EngineConsole.MessageLogged += (message, _, kind) => errors.AddRange(kind == MessageKind.Error ? [message] : []);
        _tree.SetValue("word", "abc");
        _tree.SetValue("colour", Color.White);

        Assert.Throws<FormatException>(() => _tree.GetValue<int>("word"));
        var failure = Assert.Throws<InvalidCastException>(() => _tree.GetValue<string>("colour"));
        Assert.Equal($"Can't cast value '{Color.White}' of node 'colour' to type 'String'", failure.Message);
        // The same values that throw when read from the tree give 0 or null through a binding. The
        // three failed reads through bindings account for the three logged errors.
        Assert.Equal(0, Follow("word").GetValue<int>());
        Assert.Null(Follow("colour").GetValue<string>());
        var kind = typeof(int);
        Assert.Equal(0, Follow("word").GetValue(kind));
        Assert.Equal(3, errors.Count);
        Assert.Equal(0, _tree.GetValue<int>("nothing"));
    }

    [Fact]
    public void ABindingFollowsItsPathToAnotherPlaceAndAnotherTree()
    {
        var other = SceneObject.Create("other").Add(new Context { contextName = "other" });
        other.SetValue("b", "far");
        _tree.SetValue("b", "near");
        var binding = Follow("a");
        binding.RegisterValueChangedListener(_heard.Add);
        binding.SetPath("b");
        Assert.Equal("near", binding.value);
        _tree.SetValue("a", "unheard");
        _tree.SetValue("b", "heard");
        binding.SetContext(other);
        Assert.Equal("far", binding.value);
        binding.StopObserving();
        other.SetValue("b", "unheard");
        // Registering reports the current value at once, which is null for "a". Moving to "b" and
        // then to the other tree changes the binding's value to "near" and "far" without a call to
        // the listener. The write to the old path and the one after StopObserving are not heard
        // either.
        Assert.Equal([null, "heard"], _heard);
    }

    [Fact]
    public void ABindingEndsWithTheLatestValueAlsoWhenAnotherListenerCorrectsIt()
    {
        // This listener writes to the node that is just announcing a change. Writing 1.5 leads to
        // a nested write of 1, which ends the recursion because a further write of 1 changes
        // nothing. The binding, registered later, must not finish with the outdated 1.5.
        _tree.RegisterListener("share", value => _tree.SetValue("share", Math.Min(1f, (float)value!)));
        var binding = Follow("share");
        binding.RegisterValueChangedListener(_heard.Add);
        _tree.SetValue("share", 1.5f);
        Assert.Equal((1f, 1f), (binding.value, _heard[^1]));
    }

    [Fact]
    public void ABindingCanBeToldAValueWithoutATree()
    {
        var binding = new BindingObject();
        binding.RegisterValueChangedListener(_heard.Add);
        binding.OnValueChanged("25");
        Assert.Equal([null, "25"], _heard);
        Assert.Equal(25, binding.GetValue<int>());
    }

    [Fact]
    public void TheFirstTreeOfANameKeepsItUntilItsInterfaceEnds()
    {
        var second = SceneObject.Create("second").Add(new Context { contextName = "ui" });
        Assert.Equal(_tree, ContextManager.Inst["ui"]);
        // The name is taken, so registering is refused. The second tree must still get the name
        // once the object of the first is destroyed.
        Assert.False(ContextManager.Inst.RegisterContext("ui", second));
        _tree.Object.DestroyNow();
        Assert.Equal(second, ContextManager.Inst["ui"]);
        Assert.Null(ContextManager.Inst["unheard of"]);
    }

    [Fact]
    public void RecordsAreTakenOverFieldByField()
    {
        // Field names become lower case in paths and positions count from 0, so the 4 in Sizes is
        // found at "shelf.0.sizes.1".
        _tree.LoadObjectsIntoContext("shelf", [new Shelf { Name = "Top", Owner = null, Sizes = [3, 4] }]);
        Assert.Equal("Top", _tree.GetValue("shelf.0.name"));
        Assert.Equal(4, _tree.GetValue("shelf.0.sizes.1"));
        Assert.Null(_tree.GetValue("shelf.0.owner"));
    }

    [Fact]
    public void WritingWhatIsThereTakesNoMemory()
    {
        // These rounds create the nodes and cause the allocations that happen only once. Without
        // them, the measurement below would count them.
        for (var i = 0; i < 10; i++)
        {
            Write();
        }

        Assert.Equal(0, Nexo.Tests.AllocatedMemory.Measure(() =>
        {
            for (var i = 0; i < 100; i++)
            {
                Write();
            }
        }));
        // Add(3, 5) leads to items 3 and 4, so the second number is an end that is not included.
        Assert.Equal("item.3,item.4", _tree.GetValue("list"));
        Assert.Equal("12/40", _tree.GetValue("item.3.text"));
    }

    private BindingObject Follow(string path)
    {
        var binding = new BindingObject();
        binding.Init(path, _tree);
        return binding;
    }

    private void Write()
    {
        _tree.SetValue("flag", true);
        _tree.SetValue("share", 0.25f);
        // An ordinary interpolated string would be allocated in each round and break the expected
        // zero, so SetText has to take the parts without building one.
        _tree.SetText("item.3.text", $"{12}/{40}");
        _tree.GetDataNode("item").GetChildNode(3).SetValue("colour", Color.Black);
        var list = new ListValueBuilder("item");
        list.Add(3, 5);
        list.Write(_tree, "list");
    }

    private sealed class Shelf
    {
        public string? Name;
        public string? Owner;
        public int[]? Sizes;
    }
}
