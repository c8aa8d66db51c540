using Nexo;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Xunit;

namespace Framework.Tests;

public class PersistencyServiceTests
{
    private readonly PersistencyService _service;

    public PersistencyServiceTests()
    {
        ProcessState.Reset();
        _service = new PersistencyService([new PlayerPrefsAdapter()]);
    }

    [Fact]
    public void ValuesAreStoredInTheExpectedFormat()
    {
        _service.SetBool("open", true, flush: false);
        _service.SetLong("low", long.MinValue, flush: false);
        Assert.Equal(1, Preferences.GetInt("open"));
        Assert.StartsWith("-9223372036854775808#T#", Preferences.GetText("low"));

        var next = new PersistencyService([new PlayerPrefsAdapter()]);
        Assert.True(next.GetBool("open", false));
        Assert.Equal(long.MinValue, next.GetLong("low", 0));
    }

    [Theory]
    [InlineData("12", 7)]
    [InlineData("12#T#No.Such.Type#T#nowhere", 12)]
    [InlineData("cow#T#System.Int64#T#x", 7)]
    public void StoredNumbersAreReadWithoutTheirType(string stored, long expected)
    {
        Preferences.SetText("n", stored);
        Assert.Equal(expected, _service.GetLong("n", 7));
    }

    [Fact]
    public void ValuesAreCachedUntilTheyAreChanged()
    {
        Assert.Equal(3, _service.GetInt("eggs", 3));
        Assert.Equal(3, _service.GetInt("eggs", 9));
        Assert.False(_service.HasKey("eggs"));
        _service.Remove("eggs");
        Assert.Equal(9, _service.GetInt("eggs", 9));

        ContextBuilder.Create().BeginContext("PersistencyService").PutData("PersistencyDisableLocalCache", true);
        _service.Awake();
        Preferences.SetInt("eggs", 5);
        Assert.Equal(5, _service.GetInt("eggs", 1));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ARemovedValueIsDeletedFromStoreAndCache(bool removesAll)
    {
        _service.SetInt("eggs", 1, flush: false);
        _service.SetFloat("milk", 1, flush: false);
        _service.SetLong("grass", 1, flush: false);
        _service.SetBool("open", true, flush: false);
        _service.SetString("name", "cow", flush: false);
        string[] keys = ["eggs", "milk", "grass", "open", "name"];
        if (removesAll)
        {
            _service.DeleteAll();
        }
        else
        {
            Array.ForEach(keys, _service.Remove);
        }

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
        secondStore.SetInt("eggs", 5, flush: false);
        var service = new PersistencyService([firstStore, secondStore]);
        Assert.Equal(5, service.GetInt("eggs", 1));

        service.SetInt("eggs", 6, flush: true);
        service.SetSecret("token", "hay", flush: false);
        firstStore.SetInt("eggs", 7, flush: false);
        Assert.Equal(7, new PersistencyService([firstStore, secondStore]).GetInt("eggs", 1));
        Assert.Equal(6, secondStore.GetInt("eggs", 1));
        Assert.Equal("hay", secondStore.GetString("token", null));
    }

    [Fact]
    public void ListenersAreNotifiedInOrder()
    {
        var changes = new List<string>();
        OnKeyChangedEvent second = (key, value) => changes.Add($"second {key}={value}");
        _service.AddListener("gold", (key, value) => changes.Add($"first {key}={value}"));
        _service.AddListener("gold", second);
        _service.SetInt("gold", 5, flush: true);
        _service.RemoveListener("gold", second);
        _service.Remove("gold");
        _service.SetFloat("gold", 1, flush: true);
        Assert.Equal(["first gold=5", "second gold=5", "first gold=1"], changes);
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

        public bool HasKey(string key) => _values.ContainsKey(key);

        public float GetFloat(string key, float def) => Get(key, def);

        public long GetLong(string key, long def) => Get(key, def);

        public int GetInt(string key, int def) => Get(key, def);

        public string? GetString(string key, string? def) => Get(key, def);

        public bool GetBool(string key, bool def) => Get(key, def);

        public void Dump()
        {
        }

        private T Get<T>(string key, T def) => _values.GetValueOrDefault(key) is T value ? value : def;
    }
}
