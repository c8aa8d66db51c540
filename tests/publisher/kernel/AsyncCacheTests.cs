using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Kernel;

public class AsyncCacheTests
{
    [Fact]
    public void TheLeastRecentlyUsedValueIsEvicted()
    {
        var cache = new TestCache(2);
        cache.Update("a", 1);
        cache.Update("b", 1);
        Assert.Equal(1, cache.Get("a").GetCompletedResult().Value);

        cache.Update("c", 1);
        Assert.Equal("ac", cache.GetCachedKeys("abc"));

        Assert.False(cache.Update("a", 0));

        cache.Update("d", 1);
        Assert.Equal("ad", cache.GetCachedKeys("abcd"));
        Assert.Equal(1, cache.GetDirect("a").Value);
        Assert.Empty(cache.Fetched);
    }

    [Fact]
    public void OnlyMissingValuesAreFetchedAndMissesAreNotCached()
    {
        var cache = new TestCache(9) { Source = { ["b"] = 2, ["d"] = 4 } };
        cache.Update("a", 1);
        var found = cache.Get(ToKeySet("abc")).GetCompletedResult();
        Assert.Equal([("a", 1), ("b", 2)], found.Select(pair => (pair.Key, pair.Value)));

        Assert.False(cache.Get("c").GetCompletedResult().IsSet);
        Assert.Equal(4, cache.Get("d").GetCompletedResult().Value);
        Assert.Empty(cache.Get(ToKeySet("")).GetCompletedResult());
        Assert.Equal(["bc", "c", "d"], cache.Fetched);

        cache.Source = null!;
        Assert.True(cache.Get("x").IsFaulted);
        Assert.Equal(3, cache.Count);
    }

    [Fact]
    public void AFetchDoesNotReplaceANewerValue()
    {
        var cache = new TestCache(9) { FetchGate = new TaskCompletionSource(), Source = { ["a"] = 1 } };
        var slow = cache.Get("a");
        cache.Update("a", 5);
        cache.FetchGate.SetResult();

        Assert.Equal(5, slow.GetCompletedResult().Value);
    }

    [Theory]
    [InlineData(3, "", "vwxyz", "vwxyz")]
    [InlineData(4, "abcd", "cd", "cd")]
    [InlineData(4, "abcd", "x", "bcdx")]
    [InlineData(0, "a", "b", "b")]
    public void AddingManyValuesEvictsOldValues(int capacity, string cached, string updates, string expectedKeys)
    {
        var cache = new TestCache(capacity);
        cache.Update(ToKeySet(cached).ToDictionary(key => key, _ => 1));

        var stored = cache.Update(ToKeySet(updates).ToDictionary(key => key, _ => 2));

        Assert.Equal(ToKeySet(updates), stored);
        Assert.Equal(expectedKeys, cache.GetCachedKeys("abcdvwxyz"));

        cache.Evict(expectedKeys[..1]);
        Assert.Equal(expectedKeys.Length - 1, cache.Count);

        cache.EvictAll();
        Assert.Equal(0, cache.Count);
    }

    private static HashSet<string> ToKeySet(string keys) => [.. keys.Select(key => $"{key}")];

    private sealed class TestCache(int max) : AsyncCacheBase<string, int>(max)
    {
        public Dictionary<string, int> Source { get; set; } = [];

        public TaskCompletionSource? FetchGate { get; init; }

        public List<string> Fetched { get; } = [];

        public string GetCachedKeys(string among) => string.Concat(GetDirect(ToKeySet(among)).Keys);

        protected override async Task<Option<int>> Fetch(string key)
        {
            Fetched.Add(key);
            await (FetchGate?.Task ?? Task.CompletedTask);
            return Source.TryGetValue(key, out var value) ? Option<int>.Some(value) : Option<int>.None();
        }

        protected override Task<IReadOnlyDictionary<string, int>?> Fetch(IReadOnlySet<string> keys)
        {
            Fetched.Add(string.Concat(keys));
            return Task.FromResult<IReadOnlyDictionary<string, int>?>(
                Source.Where(pair => keys.Contains(pair.Key)).ToDictionary(pair => pair.Key, pair => pair.Value));
        }

        protected override bool IsNewer(int cached, int candidate) => candidate > cached;
    }
}
