/*
 * Checks the CollectionsUtil helpers that read typed values from loosely typed dictionaries and
 * lists, and those that copy, print, compare and iterate collections. Most reads go through two
 * theory tables: Reads pairs a delegate with its result, and Failures pairs one with an error
 * message. The delegates run inside the test methods, so an exception belongs to its own case. The
 * tables and several facts share the static Data dictionary, so no test may change it. The null
 * key test also counts messages in the inherited LoggedMessages.
 */
using Publisher.Tests.Kernel;
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Foundation;

public class CollectionsUtilTests : PublisherTestBase
{
    /// <summary>
    /// "big" is 2^40 = 1099511627776, which fits a long but not an int, so GetInt falls back to its
    /// default while GetLong succeeds. 5.5 and 2.5 lie halfway between two integers and are rounded
    /// to the even one, giving 6 and 2. The nested "list" and "map" let the clone test detect a
    /// shallow copy.
    /// </summary>
    private static readonly Dictionary<string, object?> Data = new()
    {
        ["text"] = "42",
        ["fraction"] = 5.5,
        ["big"] = 1L << 40,
        ["yes"] = "yes",
        ["null"] = null,
        ["list"] = new List<object?> { 1, null, "x", 2.5 },
        ["map"] = new Dictionary<string, object?> { ["a"] = 1, ["b"] = new List<object?> { true, null, "x" } },
    };

    /// <summary>
    /// Each entry has a read and its expected result. Values that cannot be converted are replaced by the default, fractions are rounded.
    /// </summary>
    public static TheoryData<Func<object?>, object?> Reads => new()
    {
        { () => CollectionsUtil.GetInt(Data, "text", 0), 42 },
        { () => CollectionsUtil.GetInt(Data, "fraction", 0), 6 },
        { () => CollectionsUtil.GetInt(Data, "big", -1), -1 },
        { () => CollectionsUtil.GetLong(Data, "big", 0), 1L << 40 },
        { () => CollectionsUtil.GetFloat(Data, "fraction", 0), 5.5f },
        { () => CollectionsUtil.GetBool(Data, "yes", defaultValue: true), true },
        { () => CollectionsUtil.GetNullableInt(Data, "yes", defaultValue: null), null },
        { () => CollectionsUtil.GetOrDefault(Data, "big", "default"), "default" },
        { () => CollectionsUtil.GetString(Data, "big", "default"), "1099511627776" },
        { () => CollectionsUtil.GetString(Data, "null", "default"), "default" },

        // In a list, null becomes 0, and elements that cannot be converted are omitted.
        { () => CollectionsUtil.GetList<int>(Data, "list", defaultValue: null), new List<int> { 1, 0, 2 } },
        { () => CollectionsUtil.GetDictionary(Data, "list", defaultValue: null), null },
        { () => CollectionsUtil.GetDictionaryOrDefault(Data, "missing").Count, 0 },
        { () => CollectionsUtil.GetNullableInt(new Dictionary<string, int?> { ["a"] = null }, "a", 5), null },
        { () => CollectionsUtil.GetIntOrThrow(Data, "text"), 42 },
        { () => CollectionsUtil.GetIntOrThrow(new Dictionary<string, int> { ["a"] = 3 }, "a"), 3 },
    };

    /// <summary>
    /// A missing key and a key with a null value have different messages. The last entry shows that
    /// GetObjectOrThrow checks the type without converting: the double 5.5 is refused as a string,
    /// although GetString can turn a long into text.
    /// </summary>
    public static TheoryData<Action, string> Failures => new()
    {
        { () => CollectionsUtil.GetIntOrThrow(Data, "missing"), "The given dictionary does not have an entry for missing" },
        { () => CollectionsUtil.GetStringOrThrow(Data, "null"), "The value for null in the dictionary was null." },
        {
            () => CollectionsUtil.GetObjectOrThrow<string>(Data, "fraction"),
            "The value for fraction is not of type System.String: 5.5, actual type: System.Double"
        },
    };

    [Theory]
    [MemberData(nameof(Reads))]
    public void ValuesAreConvertedToTheRequestedType(Func<object?> read, object? expected) => Assert.Equal(expected, read());

    /// <summary>
    /// Assert.Throws accepts exactly InvalidOperationException and no derived type, so changing the
    /// exception class fails here even if the message stays the same.
    /// </summary>
    [Theory]
    [MemberData(nameof(Failures))]
    public void StrictReadsReportTheProblem(Action read, string message) =>
        Assert.Equal(message, Assert.Throws<InvalidOperationException>(read).Message);

    /// <summary>A read with a default also throws if a dictionary is found, but contains values of another type.</summary>
    [Fact]
    public void StrictReadsThrowConversionErrors()
    {
        // The text "x" stops the strict read, whereas GetList in the table above omits the same
        // element and returns 1, 0, 2.
        Assert.Throws<FormatException>(() => CollectionsUtil.GetListOrThrow<int>(Data, "list"));
        // The entry "b" holds a list, which has no conversion to int. The default covers a missing
        // dictionary, not a bad value inside one.
        Assert.Throws<InvalidCastException>(() => CollectionsUtil.GetDictionaryOrDefault<int>(Data, "map"));
    }

    [Fact]
    public void ANullKeyIsLoggedWithoutAnException()
    {
        // Even the OrThrow methods return a fallback for a null key: an empty string here and null
        // for the list below. A missing key, in contrast, makes them throw.
        Assert.Equal("", CollectionsUtil.GetStringOrThrow(Data, null));
        Assert.Null(CollectionsUtil.GetListOrThrow<int>(Data, null));
        Assert.Equal(7, CollectionsUtil.GetInt(Data, null, defaultValue: 7));

        // Each of the three reads has logged a message.
        Assert.Equal(3, LoggedMessages.Length);
    }

    [Fact]
    public void AClonedDictionaryIsIndependent()
    {
        // The nested dictionary and list are changed through the copy. If the clone shared them
        // with Data, the two checks below would see a = 2 and an empty list, and other tests would
        // read damaged data.
        var copy = CollectionsUtil.CloneDictionary(Data);
        ((Dictionary<string, object?>)copy["map"]!)["a"] = 2;
        ((List<object?>)copy["list"]!).Clear();
        Assert.Equal("{ a = 1, b = [ True, null, x ] }", CollectionsUtil.GetContentsAsString((Dictionary<string, object?>)Data["map"]!));
        Assert.Equal("[ 1, null, x, 2.5 ]", CollectionsUtil.GetCollectionAsString((List<object?>)Data["list"]!));
    }

    /// <summary>
    /// Both methods follow nested dictionaries recursively, so a cycle never reaches an end.
    /// InsufficientExecutionStackException can be caught, while a real stack overflow would end the
    /// whole test process.
    /// </summary>
    [Fact]
    public void ACircularDictionaryCausesAnError()
    {
        var dictionary = new Dictionary<string, object?>();
        // The dictionary becomes its own value, which is the shortest possible cycle.
        dictionary["self"] = dictionary;
        Assert.Throws<InsufficientExecutionStackException>(() => CollectionsUtil.CloneDictionary(dictionary));
        Assert.Throws<InsufficientExecutionStackException>(() => CollectionsUtil.GetContentsAsString(dictionary));
    }

    [Fact]
    public void SafeForEachVisitsConvertibleValues()
    {
        var visited = new List<int>();
        // The explicit int parameter of the callback selects the target type. The null and "x" in
        // the list are skipped, unlike in GetList, where null becomes 0.
        CollectionsUtil.SafeForEach((List<object?>)Data["list"]!, (int number) => visited.Add(number));
        // Of the dictionary entries, "big" is too large for an int and "yes", null, the list and
        // the map have no integer value, so 42 and 6 remain.
        CollectionsUtil.SafeForEach(Data, (string _, int number) => visited.Add(number));

        // The list contains 1 and 2.5, the dictionary contains "42" and 5.5. Fractions are rounded.
        Assert.Equal([1, 2, 42, 6], visited);
    }

    [Fact]
    public void ARangeMayExceedASequenceButNotAList()
    {
        // The Select changes no number; it yields a lazy sequence that is not a List, so GetRange
        // has to enumerate it.
        var sequence = Enumerable.Range(0, 5).Select(static number => number);
        // Elements 3 and 4 are returned although ten were requested, because the sequence ends
        // after five.
        Assert.Equal([3, 4], CollectionsUtil.GetRange(sequence, index: 3, count: 10));
        // For a list, index + count = 13 must not exceed the five elements.
        Assert.Throws<ArgumentException>(() => CollectionsUtil.GetRange(sequence.ToList(), index: 3, count: 10));
    }

    [Fact]
    public void TheFirstOfSeveralMinimumsIsReturned()
    {
        // The comparison returns a negative number if the first text is shorter. "bb" and "aa"
        // compare as 0, so the later "aa" must not replace "bb".
        var shortestText = CollectionsUtil.MinNoLinq(["ccc", "bb", "aa"], static (text, other) => text.Length - other.Length);
        Assert.Equal("bb", shortestText.Value);
    }

    [Fact]
    public void ANullSequenceIsEmpty()
    {
        Assert.Equal(0, CollectionsUtil.CountElements<int>(null));
        Assert.True(CollectionsUtil.IsEmpty<int>(null));
        Assert.Equal(5, CollectionsUtil.CountElements(Enumerable.Range(0, 5)));
        Assert.False(CollectionsUtil.IsEmpty(CollectionsUtil.Yield(1)));
    }

    [Fact]
    public void DictionariesAreComparedByContentsInAnyOrder()
    {
        var ages = new Dictionary<string, int> { ["Ann"] = 7, ["Bob"] = 9 };
        // Reversing the pairs inserts Bob before Ann, so the two dictionaries enumerate in
        // different orders.
        var agesInReverseOrder = ages.Reverse().ToDictionary();
        // The keys stay the same and the ages become 8 and 10, so the comparison below can fail on
        // the values alone.
        var agesOneYearLater = CollectionsUtil.MapValues(ages, static age => age + 1, comparer: null);
        Assert.True(CollectionsUtil.SameContents(ages, agesInReverseOrder));
        Assert.False(CollectionsUtil.SameContents(ages, agesOneYearLater));
        // A null dictionary differs from an empty one here, although a null sequence counts as
        // empty in the test above.
        Assert.False(CollectionsUtil.SameContents(dict1: null, new Dictionary<string, int>()));
    }
}
