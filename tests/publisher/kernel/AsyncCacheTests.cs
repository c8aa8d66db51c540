using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Kernel;

public class AsyncCacheTests
{
    [Fact]
    public void TheLeastRecentlyUsedValueMakesRoom()
    {
        var cache = new Cache(2);
        cache.Update("a", 1);
        cache.Update("b", 1);
        Assert.Equal(1, cache.Get("a").Value().Value);
        cache.Update("c", 1);
        Assert.Equal("ac", cache.Keys("abc"));

        Assert.False(cache.Update("a", 0));
        cache.Update("d", 1);
        Assert.Equal("ad", cache.Keys("abcd"));
        Assert.Equal(1, cache.GetDirect("a").Value);
        Assert.Empty(cache.Fetched);
    }

    [Fact]
    public void OnlyWhatIsMissingIsFetchedAndMissesAreNotKept()
    {
        var cache = new Cache(9) { Source = { ["b"] = 2, ["d"] = 4 } };
        cache.Update("a", 1);
        var found = cache.Get(Set("abc")).Value();
        Assert.Equal([("a", 1), ("b", 2)], found.Select(pair => (pair.Key, pair.Value)));

        Assert.False(cache.Get("c").Value().IsSet);
        Assert.Equal(4, cache.Get("d").Value().Value);
        Assert.Empty(cache.Get(Set("")).Value());
        Assert.Equal(["bc", "c", "d"], cache.Fetched);

        cache.Source = null!;
        Assert.True(cache.Get("x").IsFaulted);
        Assert.Equal(3, cache.Count);
    }

    [Fact]
    public void AValueThatBecameNewerDuringAFetchStays()
    {
        var cache = new Cache(9) { Gate = new TaskCompletionSource(), Source = { ["a"] = 1 } };
        var slow = cache.Get("a");
        cache.Update("a", 5);
        cache.Gate.SetResult();

        Assert.Equal(5, slow.Value().Value);
    }

    [Theory]
    [InlineData(3, "", "vwxyz", "vwxyz")]
    [InlineData(4, "abcd", "cd", "cd")]
    [InlineData(4, "abcd", "x", "bcdx")]
    [InlineData(0, "a", "b", "b")]
    public void ManyValuesAtOnceMakeRoomForAllOfThemFirst(int capacity, string cached, string updates, string kept)
    {
        var cache = new Cache(capacity);
        cache.Update(Set(cached).ToDictionary(key => key, _ => 1));

        var stored = cache.Update(Set(updates).ToDictionary(key => key, _ => 2));

        Assert.Equal(Set(updates), stored);
        Assert.Equal(kept, cache.Keys("abcdvwxyz"));
        cache.Evict(kept[..1]);
        Assert.Equal(kept.Length - 1, cache.Count);
        cache.EvictAll();
        Assert.Equal(0, cache.Count);
    }

    private static HashSet<string> Set(string keys) => [.. keys.Select(key => $"{key}")];

    private sealed class Cache(int max) : AsyncCacheBase<string, int>(max)
    {
        public Dictionary<string, int> Source { get; set; } = [];

        public TaskCompletionSource? Gate { get; init; }

        public List<string> Fetched { get; } = [];

        public string Keys(string among) => string.Concat(GetDirect(Set(among)).Keys);

        protected override async Task<Option<int>> Fetch(string key)
        {
            Fetched.Add(key);
            await (Gate?.Task ?? Task.CompletedTask);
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
