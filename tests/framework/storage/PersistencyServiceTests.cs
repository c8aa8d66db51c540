/*
 * Exercises the persistency service in front of one or more stores. Most tests use the service
 * from the constructor, which writes to the preferences, and read or change Preferences directly
 * to get round the cache. A new service instance starts with an empty cache and so stands for a
 * restarted game. Tests with several stores use MinimalStore, which keeps its values in memory.
 */
using Nexo;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Xunit;

namespace Framework.Tests;

/// <summary>Tests the service that stores values by key, and caches them.</summary>
public class PersistencyServiceTests
{
    private readonly PersistencyService _service;

    public PersistencyServiceTests()
    {
        // The reset comes before the service is created, so that it does not start with
        // preferences or context data from an earlier test.
        StaticState.Reset();
        _service = new PersistencyService([new PlayerPrefsAdapter()]);
    }

    /// <summary>A boolean is stored as 0 or 1, and a long number as a text with its type.</summary>
    [Fact]
    public void ValuesAreStoredInTheExpectedFormat()
    {
        _service.SetBool("open", true, flush: false);
        _service.SetLong("low", long.MinValue, flush: false);
        // Reading the preferences directly shows the stored form instead of the cached value. For
        // the long number, only the part up to the first separator is compared, so the type's
        // exact name does not matter here.
        Assert.Equal(1, Preferences.GetInt("open"));
        Assert.StartsWith("-9223372036854775808#T#", Preferences.GetText("low"), StringComparison.Ordinal);

        // The second service has cached nothing, so both values must be rebuilt from their stored
        // form.
        var restartedService = new PersistencyService([new PlayerPrefsAdapter()]);
        Assert.True(restartedService.GetBool("open", false));
        Assert.Equal(long.MinValue, restartedService.GetLong("low", 0));
    }

    /// <summary>A stored number consists of its text and its type, separated by "#T#". The default value in this test is 7.</summary>
    [Theory]
    [InlineData("12", 7)]
    [InlineData("12#T#No.Such.Type#T#nowhere", 12)]
    [InlineData("cow#T#System.Int64#T#x", 7)]
    public void AStoredNumberNeedsATypeWhichIsNotChecked(string storedText, long expectedNumber)
    {
        // The text is stored before the first read, because that read would otherwise cache the
        // default value.
        Preferences.SetText("number", storedText);
        // "12" has no separator and gives the default 7. With a separator, 12 is accepted even
        // though its type does not exist, while "cow" names a real type but is not a number, so it
        // gives 7 again.
        Assert.Equal(expectedNumber, _service.GetLong("number", 7));
    }

    /// <summary>The default value of the first caller is cached as well, but not stored.</summary>
    [Fact]
    public void ValuesAreCachedUntilTheyAreChanged()
    {
        // The first call caches its default 3, so the second call gets 3 despite asking for 9.
        // Removing the key clears that cached entry although the store has none, and the default 9
        // then takes effect.
        Assert.Equal(3, _service.GetInt("eggs", 3));
        Assert.Equal(3, _service.GetInt("eggs", 9));
        Assert.False(_service.HasKey("eggs"));
        _service.Remove("eggs");
        Assert.Equal(9, _service.GetInt("eggs", 9));
    }

    [Fact]
    public void TheCacheCanBeDisabled()
    {
        // This read caches 3. If the cache were still in use at the end, the last read would
        // return 3 instead of 5.
        Assert.Equal(3, _service.GetInt("eggs", 3));
        ContextBuilder.Create().BeginContext("PersistencyService").PutData("PersistencyDisableLocalCache", true);
        // The service picks up the setting in Awake, so the context data must be in place before
        // this call.
        _service.Awake();
        Preferences.SetInt("eggs", 5);
        Assert.Equal(5, _service.GetInt("eggs", 1));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ARemovedValueIsDeletedFromStoreAndCache(bool removesAllAtOnce)
    {
        // One value of each type is written, so that a type whose cache entry or stored value
        // survives the removal is noticed.
        _service.SetInt("eggs", 1, flush: false);
        _service.SetFloat("milk", 1, flush: false);
        _service.SetLong("grass", 1, flush: false);
        _service.SetBool("open", true, flush: false);
        _service.SetString("name", "cow", flush: false);
        string[] keys = ["eggs", "milk", "grass", "open", "name"];
        if (removesAllAtOnce)
        {
            _service.DeleteAll();
        }
        else
        {
            Array.ForEach(keys, _service.Remove);
        }

        // Each default differs from the value written above, so a leftover would show.
        Assert.Equal(0, _service.GetInt("eggs", 0));
        Assert.Equal(0f, _service.GetFloat("milk", 0));
        Assert.Equal(0L, _service.GetLong("grass", 0));
        Assert.False(_service.GetBool("open", false));
        Assert.Equal("none", _service.GetString("name", "none"));
        Assert.DoesNotContain(keys, Preferences.Has);
    }

    [Fact]
    public void ValuesAreWrittenToAllStores()
    {
        var firstStore = new MinimalStore();
        var secondStore = new MinimalStore();
        var service = new PersistencyService([firstStore, secondStore]);
        service.SetInt("eggs", 6, flush: true);
        // MinimalStore has no method for secrets. A text can enter it only through SetString, so
        // the secret must arrive there.
        service.SetSecret("token", "hay", flush: false);
        Assert.Equal(6, firstStore.GetInt("eggs", 1));
        Assert.Equal(6, secondStore.GetInt("eggs", 1));
        Assert.Equal("hay", secondStore.GetString("token", null));
    }

    [Fact]
    public void AValueIsReadFromTheFirstStoreThatContainsIt()
    {
        var firstStore = new MinimalStore();
        var secondStore = new MinimalStore();
        secondStore.SetInt("eggs", 5, flush: false);
        // The first store lacks the key, so the search goes on to the second one and finds 5.
        Assert.Equal(5, new PersistencyService([firstStore, secondStore]).GetInt("eggs", 1));
        firstStore.SetInt("eggs", 7, flush: false);
        // A new service is needed here, because the previous one may have cached the 5.
        Assert.Equal(7, new PersistencyService([firstStore, secondStore]).GetInt("eggs", 1));
    }

    [Fact]
    public void ListenersAreNotifiedInOrderUntilTheyAreRemoved()
    {
        var notifications = new List<string>();
        // This listener has a variable because RemoveListener needs the same delegate again.
        OnKeyChangedEvent secondListener = (key, value) => notifications.Add($"second {key}={value}");
        _service.AddListener("gold", (key, value) => notifications.Add($"first {key}={value}"));
        _service.AddListener("gold", secondListener);
        _service.SetInt("gold", 5, flush: true);
        Assert.Equal(["first gold=5", "second gold=5"], notifications);

        // Removing the value is not reported.
        notifications.Clear();
        _service.RemoveListener("gold", secondListener);
        _service.Remove("gold");
        // Writing another type under the same key still notifies the first listener, so listeners
        // belong to the key and not to the type.
        _service.SetFloat("gold", 1, flush: true);
        Assert.Equal(["first gold=1"], notifications);
    }

    /// <summary>Implements only the required members of a store.</summary>
    private sealed class MinimalStore : IDataStoreAdapter
    {
        private readonly Dictionary<string, object?> _values = [];

        public void SetFloat(string key, float valueToSet, bool flush) => _values[key] = valueToSet;

        public void SetLong(string key, long valueToSet, bool flush) => _values[key] = valueToSet;

        public void SetInt(string key, int valueToSet, bool flush) => _values[key] = valueToSet;

        public void SetString(string key, string? valueToSet, bool flush) => _values[key] = valueToSet;

        public void SetBool(string key, bool valueToSet, bool flush) => _values[key] = valueToSet;

        public void Remove(string key) => _values.Remove(key);

        public void DeleteAll() => _values.Clear();

        public void PersistData()
        {
        }

        /// <summary>
        /// A key that holds a null string counts as present, although GetString returns the default
        /// value for it.
        /// </summary>
        public bool HasKey(string key) => _values.ContainsKey(key);

        public float GetFloat(string key, float def) => Get(key, def);

        public long GetLong(string key, long def) => Get(key, def);

        public int GetInt(string key, int def) => Get(key, def);

        public string? GetString(string key, string? def) => Get(key, def);

        public bool GetBool(string key, bool def) => Get(key, def);

        public void Dump()
        {
        }

        /// <summary>
        /// The value must have exactly the requested type. After SetInt("eggs", 6), GetInt returns
        /// 6, but GetLong returns its default, because a boxed int is not a long. Missing keys and
        /// null values give the default too.
        /// </summary>
        private T Get<T>(string key, T def) => _values.GetValueOrDefault(key) is T value ? value : def;
    }
}
