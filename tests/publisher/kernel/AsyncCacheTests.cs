using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Kernel;

public class AsyncCacheTests
{
    /// <summary>Each character is a key. The values are version numbers, so a higher value is newer.</summary>
    [Fact]
    public void TheLeastRecentlyUsedValueIsEvicted()
    {
        var cache = new TestCache(maxCount: 2);
        cache.Update("a", 1);
        cache.Update("b", 1);
        Assert.Equal(1, cache.Get("a").GetCompletedResult().Value);

        cache.Update("c", 1);
        Assert.Equal("ac", cache.FindCachedKeys("abc"));

        // An older value is rejected, but this also counts as a use of the key. GetDirect never fetches a value.
        Assert.False(cache.Update("a", 0));
        Assert.Equal(1, cache.GetDirect("a").Value);

        cache.Update("d", 1);
        Assert.Equal("ad", cache.FindCachedKeys("abcd"));
        Assert.Empty(cache.FetchedKeys);
    }

    [Fact]
    public void OnlyMissingValuesAreFetched()
    {
        var cache = new TestCache { Source = { ["b"] = 2, ["d"] = 4 } };
        cache.Update("a", 1);
        var values = cache.Get(ToKeySet("abc")).GetCompletedResult();
        Assert.Equal([("a", 1), ("b", 2)], values.Select(static pair => (pair.Key, pair.Value)));
        Assert.Equal(4, cache.Get("d").GetCompletedResult().Value);
        Assert.Empty(cache.Get(ToKeySet("")).GetCompletedResult());
        Assert.Equal(["bc", "d"], cache.FetchedKeys);
        Assert.Equal(3, cache.Count);
    }

    /// <summary>The source may have a value later.</summary>
    [Fact]
    public void AMissingValueIsFetchedAgainOnTheNextRequest()
    {
        var cache = new TestCache();
        Assert.False(cache.Get("a").GetCompletedResult().IsSet);
        Assert.False(cache.Get("a").GetCompletedResult().IsSet);
        Assert.Equal(["a", "a"], cache.FetchedKeys);
    }

    [Fact]
    public void AnExceptionInTheSourceFaultsTheTask()
    {
        var cache = new TestCache { Source = null! };
        Assert.True(cache.Get("a").IsFaulted);
        Assert.Equal(0, cache.Count);
    }

    [Fact]
    public void AFetchedValueDoesNotReplaceANewerValue()
    {
        var fetchGate = new TaskCompletionSource();
        var cache = new TestCache { FetchGate = fetchGate, Source = { ["a"] = 1 } };
        var fetchTask = cache.Get("a");
        cache.Update("a", 5);
        fetchGate.SetResult();

        Assert.Equal(5, fetchTask.GetCompletedResult().Value);
    }

    /// <summary>Values that are added together do not evict each other, even if they exceed the capacity.</summary>
    [Theory]
    [InlineData(3, "", "vwxyz", "vwxyz")]
    [InlineData(4, "abcd", "cd", "cd")]
    [InlineData(4, "abcd", "x", "bcdx")]
    [InlineData(0, "a", "b", "b")]
    public void AddingManyValuesEvictsOldValues(int maxCount, string oldKeys, string newKeys, string expectedKeys)
    {
        var cache = new TestCache(maxCount);
        cache.Update(ToKeySet(oldKeys).ToDictionary(static key => key, static _ => 1));

        var storedKeys = cache.Update(ToKeySet(newKeys).ToDictionary(static key => key, static _ => 2));

        Assert.Equal(ToKeySet(newKeys), storedKeys);
        Assert.Equal(expectedKeys, cache.FindCachedKeys("abcdvwxyz"));
        Assert.Equal(expectedKeys.Length, cache.Count);
    }

    [Fact]
    public void ValuesCanBeEvicted()
    {
        var cache = new TestCache();
        cache.Update("a", 1);
        cache.Update("b", 1);
        cache.Update("c", 1);

        cache.Evict("a");
        Assert.Equal("bc", cache.FindCachedKeys("abc"));

        cache.EvictAll();
        Assert.Equal(0, cache.Count);
    }

    /// <summary>Creates a set in which each character is a key.</summary>
    private static HashSet<string> ToKeySet(string keys) => [.. keys.Select(static key => $"{key}")];

    private sealed class TestCache(int maxCount = 9) : AsyncCacheBase<string, int>(maxCount)
    {
        /// <summary>The values that can be fetched.</summary>
        public Dictionary<string, int> Source { get; set; } = [];

        /// <summary>Delays the fetching of single values until it is completed. Null if there is no delay.</summary>
        public TaskCompletionSource? FetchGate { get; init; }

        /// <summary>The requested keys of each fetch.</summary>
        public List<string> FetchedKeys { get; } = [];

        /// <summary>Returns those of the given keys that are cached.</summary>
        public string FindCachedKeys(string keys) => string.Concat(GetDirect(ToKeySet(keys)).Keys);

        protected override async Task<Option<int>> Fetch(string key)
        {
            FetchedKeys.Add(key);
            await (FetchGate?.Task ?? Task.CompletedTask);
            return Source.TryGetValue(key, out var value) ? Option<int>.Some(value) : Option<int>.None();
        }

        protected override Task<IReadOnlyDictionary<string, int>?> Fetch(IReadOnlySet<string> keys)
        {
            FetchedKeys.Add(string.Concat(keys));
            var values = Source.Where(pair => keys.Contains(pair.Key)).ToDictionary();
            return Task.FromResult<IReadOnlyDictionary<string, int>?>(values);
        }

        protected override bool IsNewer(int cached, int candidate) => candidate > cached;
    }
}
