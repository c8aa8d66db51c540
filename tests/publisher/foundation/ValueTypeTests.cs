/*
 * Checks small general-purpose types: Either, Option, Unit, a change notifier, a cache and ids
 * that are defined by numbers. An Either holds a value on one of two sides, and an Option holds a
 * value or nothing. Many cases deal with null and default values, because these types must tell a
 * missing value from one that is null or zero. The ids differ from the rest in that their names
 * are kept in shared state.
 */
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Foundation;

public class ValueTypeTests
{
    [Fact]
    public void AnEitherCallsTheFunctionForItsSide()
    {
        var five = Either<int, string>.Left(5);
        var text = Either<int, string>.Right("text");
        // Null stands in for the other function, which proves that it is neither called nor
        // checked.
        Assert.Equal("number 5", five.Match(number => $"number {number}", null!));
        Assert.Equal("a text", text.Match(null!, value => $"a {value}"));

        // The side is stored separately from the value, so a null on the right is still a right
        // side.
        var missingText = Either<int, string?>.Right(null);
        Assert.Equal("no text", missingText.Match(null!, value => value ?? "no text"));
    }

    [Fact]
    public void AnEitherIsWrittenWithItsSideAndValue()
    {
        // A plain value converts implicitly to the side that has its type.
        Either<int, string> convertedNumber = 5;
        Assert.Equal("Either(Left(5))", $"{convertedNumber}");
        Assert.Equal("Either(Right())", $"{Either<int, string?>.Right(null)}");
        // A Unit is written as (), which explains the double parentheses.
        Assert.Equal("Either(Left(()))", $"{Either<Unit, int>.Left(default)}");
    }

    [Fact]
    public void EithersAreComparedBySideAndValue()
    {
        // Both sides have the same type here, so only the side can tell the two values apart.
        var leftFive = Either<int, int>.Left(5);
        var rightFive = Either<int, int>.Right(5);
        Assert.Equal(leftFive, Either<int, int>.Left(5));
        Assert.False(leftFive.Equals(rightFive));
        Assert.False(leftFive.Equals(null));

        // The hash code depends only on the value.
        Assert.Equal(leftFive.GetHashCode(), rightFive.GetHashCode());
    }

    [Fact]
    public void AnOptionAppliesFunctionsOnlyToAValue()
    {
        var some = Option<int>.Some(3);
        var none = Option<int>.None();
        Assert.Equal("Some(4)", some.Map(static value => value + 1).ToString());
        Assert.Equal("None", none.Map(static value => value + 1).ToString());
        Assert.True(some.Contains(3));
        Assert.True(some.Filter(static value => value > 3).IsEmpty);
        // The function would throw if it were called, so the test also proves that an empty option
        // skips it.
        Assert.False(none.Exists(static _ => throw new InvalidOperationException()));
    }

    /// <summary>A function may return null as a value, but an option that is created from null is empty.</summary>
    [Fact]
    public void AnOptionCanContainNull()
    {
        // Map keeps the option set whatever the function returns, so the text is "Some()" and not
        // "None".
        Assert.Equal("Some()", Option<string?>.Some("x").Map(static _ => (string?)null).ToString());
        Assert.Equal("None", Option<string>.Create(null).ToString());
    }

    [Fact]
    public void AnOptionCanBeLookedUpInADictionary()
    {
        var some = Option<int>.Some(3);
        // The key 0 is a trap: the default value of an empty Option<int> is 0, so a lookup that
        // did not test for emptiness first would find "zero".
        var names = new Dictionary<int, string> { [0] = "zero", [3] = "three" };
        Assert.Equal("Some(three)", some.FlatLookup(names).ToString());
        Assert.Equal("None", Option<int>.None().FlatLookup(names).ToString());
        // A missing dictionary is treated like a missing key. The type argument is needed because
        // null gives the compiler nothing to infer it from.
        Assert.Equal("None", some.FlatLookup<string>(null).ToString());
    }

    [Fact]
    public void AnEmptyOptionIsReplacedOrSkipped()
    {
        var some = Option<int>.Some(3);
        var none = Option<int>.None();
        Assert.Equal(3, some.ValueOrElse(9));
        Assert.Equal(9, none.ValueOrElse(9));
        // Reading an empty option does not throw but returns the default. Callers that must tell
        // it from a real 0 need IsEmpty or IsSet.
        Assert.Equal(0, none.Value);
        Assert.Equal([3], new[] { none, some, none }.Flatten());
    }

    /// <summary>An empty option has the default value, so it equals an option that contains this value.</summary>
    [Fact]
    public void OptionsAreComparedByValue()
    {
        Assert.True(Option<int>.None() == Option<int>.Some(0));
        Assert.True(Option<int>.Some(1) != Option<int>.Some(2));
        // An option never equals the bare value it contains, only another option.
        Assert.False(Option<int>.Some(1).Equals((object)1));
        Assert.Equal(Option<int>.None().GetHashCode(), Option<int>.Some(0).GetHashCode());
    }

    /// <summary>The first option is also empty if the first element is null.</summary>
    [Fact]
    public void TheFirstOptionOfAnEmptySequenceIsEmpty()
    {
        Assert.True(Array.Empty<int>().FirstOption().IsEmpty);
        Assert.True(((int[]?)null).FirstOption().IsEmpty);
        // The null at the start is not skipped in favour of "a": only the first element is
        // considered. By contrast, 0 in the last line is a real value.
        Assert.True(new string?[] { null, "a" }.FirstOption().IsEmpty);
        Assert.True(new[] { 0 }.FirstOption().IsSet);
    }

    [Fact]
    public void AUnitCanBeComparedOnlyWithUnits()
    {
        var unit = default(Unit);
        // The cast selects the overload that takes an object, which has to check the type at run
        // time.
        Assert.Equal(0, unit.CompareTo((object)default(Unit)));

        // As usual in .NET, every value is greater than null.
        Assert.Equal(1, unit.CompareTo(null));

        var error = Assert.Throws<ArgumentException>(() => unit.CompareTo("x"));
        // Only the start is compared, because ArgumentException may append the name of the
        // parameter.
        Assert.StartsWith("Argument other must be a Unit", error.Message, StringComparison.Ordinal);
    }

    [Fact]
    public void APropertyChangeIsReportedAfterTheChange()
    {
        var notifier = new PropertyUpdatedNotifier<string>();
        var size = 1;
        var changes = new List<string>();
        // The handler reads the variable itself, so "size 2" proves that the new value was
        // assigned before the event was raised.
        notifier.PropertyUpdated += (_, args) => changes.Add($"{args.Property} {size}");
        // An equal value returns false and raises no event, which is why only one change is
        // recorded in the end.
        Assert.False(notifier.TryNotifyPropertyUpdated(ref size, 1, "size"));
        Assert.True(notifier.TryNotifyPropertyUpdated(ref size, 2, "size"));
        Assert.Equal(["size 2"], changes);
    }

    [Fact]
    public void ACacheKeepsItsFirstValuesUntilItIsFlushed()
    {
        var requestedKeys = new List<string>();
        var cache = new AutoCache<string, string?>(
            key =>
            {
                requestedKeys.Add(key);
                return key == "none" ? null : key.ToUpperInvariant();
            },
            capacity: 2);

        // The cache is full after two keys, so the value of "b" is requested each time.
        Assert.Equal([null, "A", null, "B", "B", "A"], new[] { "none", "a", "none", "b", "b", "a" }.Select(key => cache[key]));
        Assert.Equal(["none", "a", "b", "b"], requestedKeys);
        Assert.Equal(["none", "a"], cache.Keys);

        cache.Flush();
        Assert.Empty(cache.Values);
        // After the flush there is room again, so "b" is stored this time.
        Assert.Equal("B", cache["b"]);
        Assert.Equal(["b"], cache.Keys);
    }

    /// <summary>The first name of a number is final, even if it is invalid. Comparisons and conversions use only the number.</summary>
    [Fact]
    public void IdsAreDefinedByTheirNumbers()
    {
        const int FacebookNumber = 1;
        // The number 1 already has a name, so the given one is ignored.
        Assert.Equal("Facebook", Snid.GetOrCreateSnid(FacebookNumber, "other").ToString());

        // Names are remembered beyond a single call, so 99 and 98 must not be registered elsewhere
        // before this test runs.
        const int NewNumber = 99;
        Assert.Equal("first", Snid.GetOrCreateSnid(NewNumber, "first").ToString());
        Assert.Equal("first", Snid.GetOrCreateSnid(NewNumber, "second").ToString());

        const int NumberWithoutName = 98;
        // An empty name is replaced by a fixed text, which then counts as the first name, so
        // "late" comes too late.
        Assert.Equal("InvalidSnidName", Snid.GetOrCreateSnid(NumberWithoutName, "").ToString());
        Assert.Equal("InvalidSnidName", Snid.GetOrCreateSnid(NumberWithoutName, "late").ToString());

        // Two ids with different names are equal if they share a number.
        Assert.True(Snid.QuenzaLogin == Snid.EmailLogin);
        Assert.True(Snid.Facebook < Snid.Twitter);
        Assert.Equal(47, (int)Snid.QisGameAccount);

        var unnamedClient = new ClientId(600, "");
        Assert.Equal("Unknown (600)", unnamedClient.ToString());
        // The id converts implicitly to its number, whereas the Snid above is cast.
        Assert.Equal(600, unnamedClient);
        // A default struct bypasses the constructor, so it has no "Unknown" text and must return
        // an empty string instead.
        Assert.Equal("", default(ClientId).ToString());
    }
}
