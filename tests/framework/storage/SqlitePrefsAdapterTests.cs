using Nexo;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Xunit;

namespace Framework.Tests;

public sealed class SqlitePrefsAdapterTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("prefs-").FullName;
    private readonly HeadlessHost _host;
    private readonly ConsoleLog _console;
    private readonly SqlitePrefsAdapter _store;

    public SqlitePrefsAdapterTests()
    {
        _host = new HeadlessHost(dataFolder: _folder);
        Logger.GlobalSettings.Level = LogLevel.Debug;
        _console = new ConsoleLog();
        _store = new SqlitePrefsAdapter("farm.");
    }

    public void Dispose()
    {
        _store.Dispose();
        _host.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Theory]
    [InlineData("eggs")]
    [InlineData("a\0key' with\nAND everything")]
    public void EveryTypeIsReadByAnotherInstance(string key)
    {
        _store.SetInt(key + 1, -7, flush: false);
        _store.SetLong(key + 2, long.MaxValue, flush: false);
        _store.SetFloat(key + 3, 0.1f, flush: false);
        _store.SetBool(key + 4, true, flush: false);
        _store.SetString(key + 5, "corn", flush: false);
        using var next = new SqlitePrefsAdapter("farm.");
        Assert.Equal(-7, next.GetInt(key + 1, 0));
        Assert.Equal(long.MaxValue, next.GetLong(key + 2, 0));
        Assert.Equal(0.1f, next.GetFloat(key + 3, 0));
        Assert.True(next.GetBool(key + 4, false));
        Assert.Equal("corn", next.GetString(key + 5, ""));

        _store.SetFloat(key + 3, float.NaN, flush: false);
        Assert.Equal(float.NaN, next.GetFloat(key + 3, 0));
        next.Remove(key + 1);
        Assert.False(next.HasKey(key + 1));
        Assert.Equal([key + 2, key + 3, key + 4, key + 5], next.GetKeys().Order());
    }

    [Fact]
    public void OnlyTextIsConvertedToOtherTypes()
    {
        _store.SetInt("n", 5, flush: false);
        Assert.Equal("none", _store.GetString("n", "none"));
        Assert.Contains(
            _console.Lines,
            static line => line.EndsWith("Prefs key 'n' cannot be converted from Int32 to String.", StringComparison.Ordinal));

        _store.SetString("n", "12", flush: false);
        Assert.Equal(12, _store.GetInt("n", 0));
        Assert.Equal(12L, _store.GetLong("n", 0));
        Assert.Equal(12f, _store.GetFloat("n", 0));
        Assert.True(_store.GetBool("n", true));
        Assert.Contains(_console.Lines, static line => line.Contains("Converter failed.", StringComparison.Ordinal));
    }

    [Fact]
    public void SecretsAreEncryptedAndValuesAreNeverLogged()
    {
        _store.SetSecret("token", "s3cr3t", flush: true);
        _store.SetString("letter", "pr1vate", flush: true);
        Assert.Equal("s3cr3t", _store.GetString("token", ""));
        Assert.Equal("pr1vate", _store.GetString("letter", ""));
        Assert.DoesNotContain(
            _console.Lines,
            static line => line.Contains("s3cr3t", StringComparison.Ordinal) || line.Contains("pr1vate", StringComparison.Ordinal));
        Preferences.Save();
        Assert.All(
            Directory.GetFiles(_folder), static file => Assert.False(AtomicFile.ReadBytes(file).AsSpan().IndexOf("s3cr3t"u8) >= 0, file));

        using var other = new SqlitePrefsAdapter();
        Assert.Equal(["farm.letter", "farm.token"], other.GetKeys().Order());
        other.DeleteAll();
        Assert.Equal("none", _store.GetString("token", "none"));
        _store.SetString("token", null, flush: false);
        Assert.Null(_store.GetString("token", "none"));
    }

    [Fact]
    public void ASecretSurvivesAFailedWrite()
    {
        _store.SetSecret("token", "s3cr3t", flush: false);
        using (var connection = new Microsoft.Data.Sqlite.SqliteConnection($"Data Source={Path.Combine(_folder, "_PlayerPrefs.db")};Pooling=false"))
        {
            connection.Open();
            using var transaction = connection.BeginTransaction();
            _store.SetString("token", "new", flush: false);
        }

        Assert.Equal("s3cr3t", _store.GetString("token", "none"));
    }

    [Fact]
    public void WriteTimesAfter2038AreStored()
    {
        _host.Now = new DateTimeOffset(2040, 1, 1, 0, 0, 0, TimeSpan.Zero);
        _store.SetInt("eggs", 1, flush: false);
        using var database = new Microsoft.Data.Sqlite.SqliteConnection(
            $"Data Source={Path.Combine(_folder, "_PlayerPrefs.db")};Pooling=false");
        database.Open();
        using var command = database.CreateCommand();
        command.CommandText = "select updatedAt from KeyValuePair";
        Assert.Equal(_host.Now.ToUnixTimeSeconds(), command.ExecuteScalar());
    }

    [Fact]
    public void AStoreWithoutADatabaseReturnsDefaults()
    {
        Directory.CreateDirectory(Path.Combine(_folder, "x"));
        _store.Dispose();
        File.Delete(Path.Combine(_folder, "_PlayerPrefs.db"));
        Directory.CreateDirectory(Path.Combine(_folder, "_PlayerPrefs.db"));
        using var broken = new SqlitePrefsAdapter();
        broken.SetInt("eggs", 1, flush: true);
        Assert.Equal(3, broken.GetInt("eggs", 3));
        Assert.False(broken.HasKey("eggs"));
        Assert.Empty(broken.GetKeys());
    }
}
