/*
 * Tests the store on a real database file in a temporary folder that each test creates and
 * deletes. The host makes that folder the data folder, so a second SqlitePrefsAdapter opens the
 * same database as the first. Some tests also open the file through their own connection, to
 * inspect a column or to block writing. The console log shows which messages the store writes.
 */
using Microsoft.Data.Sqlite;
using Nexo;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Xunit;

namespace Framework.Tests;

/// <summary>Tests a store that keeps values in a SQLite database.</summary>
public sealed class SqlitePrefsAdapterTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("prefs-").FullName;
    private readonly HeadlessHost _host;
    private readonly ConsoleLog _console;
    private readonly SqlitePrefsAdapter _store;

    public SqlitePrefsAdapterTests()
    {
        // The host must exist before the store, which finds its database in the host's data folder
        // and takes its write times from the host's clock.
        _host = new HeadlessHost(dataFolder: _folder);
        Logger.GlobalSettings.Level = LogLevel.Debug;
        _console = new ConsoleLog();
        // The prefix becomes part of each stored key, so "eggs" is kept as "farm.eggs".
        _store = new SqlitePrefsAdapter("farm.");
    }

    private string DatabasePath => Path.Combine(_folder, "_PlayerPrefs.db");

    public void Dispose()
    {
        // The store closes its database first, since an open file can prevent the deletion of the
        // folder.
        _store.Dispose();
        _host.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    /// <summary>Keys may contain any characters, even those with a meaning in SQL.</summary>
    [Theory]
    [InlineData("eggs")]
    [InlineData("a\0key' with\nAND everything")]
    public void EveryTypeIsReadByAnotherInstance(string keyPrefix)
    {
        _store.SetInt($"{keyPrefix} int", -7, flush: false);
        _store.SetLong($"{keyPrefix} long", long.MaxValue, flush: false);
        _store.SetFloat($"{keyPrefix} float", 0.1f, flush: false);
        // SQLite has no NaN among its numbers, so the store must keep this value in some other
        // form.
        _store.SetFloat($"{keyPrefix} not a number", float.NaN, flush: false);
        _store.SetBool($"{keyPrefix} bool", true, flush: false);
        _store.SetString($"{keyPrefix} string", "corn", flush: false);

        // The same prefix leads to the same keys. Nothing was flushed above, so the writes must
        // reach the database without it.
        using var otherStore = new SqlitePrefsAdapter("farm.");
        Assert.Equal(-7, otherStore.GetInt($"{keyPrefix} int", 0));
        Assert.Equal(long.MaxValue, otherStore.GetLong($"{keyPrefix} long", 0));
        Assert.Equal(0.1f, otherStore.GetFloat($"{keyPrefix} float", 0));
        // Assert.Equal treats NaN as equal to itself, unlike the == operator.
        Assert.Equal(float.NaN, otherStore.GetFloat($"{keyPrefix} not a number", 0));
        Assert.True(otherStore.GetBool($"{keyPrefix} bool", false));
        Assert.Equal("corn", otherStore.GetString($"{keyPrefix} string", ""));
    }

    [Fact]
    public void ARemovedValueHasNoKey()
    {
        _store.SetInt("eggs", 1, flush: false);
        _store.SetInt("milk", 2, flush: false);
        _store.Remove("eggs");
        Assert.False(_store.HasKey("eggs"));
        // The key comes back without the prefix "farm.".
        Assert.Equal(["milk"], _store.GetKeys());
    }

    [Fact]
    public void OnlyTextIsConvertedToOtherTypes()
    {
        _store.SetInt("number", 5, flush: false);
        Assert.Equal("none", _store.GetString("number", "none"));
        Assert.True(_console.Contains("Prefs key 'number' cannot be converted from Int32 to String."));

        // Writing a string replaces both the number and its type, so the value can now be
        // converted on reading.
        _store.SetString("number", "12", flush: false);
        Assert.Equal(12, _store.GetInt("number", 0));
        Assert.Equal(12L, _store.GetLong("number", 0));
        Assert.Equal(12f, _store.GetFloat("number", 0));

        // A number is not a boolean value, so the default value is returned.
        Assert.True(_store.GetBool("number", true));
        Assert.True(_console.Contains("Converter failed."));
    }

    [Fact]
    public void SecretsAreEncryptedAndValuesAreNeverLogged()
    {
        _store.SetSecret("token", "s3cr3t", flush: true);
        _store.SetString("letter", "pr1vate", flush: true);
        // GetString decrypts the secret by itself, so callers need not know how a value was
        // written.
        Assert.Equal("s3cr3t", _store.GetString("token", ""));
        Assert.Equal("pr1vate", _store.GetString("letter", ""));
        Assert.False(_console.Contains("s3cr3t"));
        Assert.False(_console.Contains("pr1vate"));

        Preferences.Save();
        // Only the secret is searched for, because the letter was stored as an ordinary string.
        foreach (var file in Directory.GetFiles(_folder))
        {
            Assert.False(AtomicFile.ReadBytes(file).AsSpan().IndexOf("s3cr3t"u8) >= 0, $"{file} contains the secret.");
        }
    }

    [Fact]
    public void AStoreWithoutAPrefixAccessesTheValuesOfAllStores()
    {
        _store.SetInt("eggs", 1, flush: true);
        _store.SetInt("milk", 2, flush: true);
        using var storeWithoutPrefix = new SqlitePrefsAdapter();
        // Without a prefix, the keys appear in their full stored form. They are sorted because the
        // store promises no order here.
        Assert.Equal(["farm.eggs", "farm.milk"], storeWithoutPrefix.GetKeys().Order());
        storeWithoutPrefix.DeleteAll();
        // The first store must notice the deletion by the other one, so it cannot answer from an
        // old copy of the value 1.
        Assert.Equal(0, _store.GetInt("eggs", 0));
    }

    [Fact]
    public void ANullStringCanBeStored()
    {
        _store.SetString("token", null, flush: false);
        // A missing key would give "none", so null shows that the key exists and holds null.
        Assert.Null(_store.GetString("token", "none"));
    }

    [Fact]
    public void ASecretSurvivesAFailedWrite()
    {
        _store.SetSecret("token", "s3cr3t", flush: false);
        using (var otherProgram = OpenDatabase())
        {
            // This transaction takes the write lock at once, so the write below fails. Leaving the
            // block rolls it back and closes the connection before the value is read.
            using var writeTransaction = otherProgram.BeginTransaction();
            _store.SetString("token", "new", flush: false);
        }

        // Both the text and the fact that it is encrypted must be unchanged, or the secret could
        // not be read.
        Assert.Equal("s3cr3t", _store.GetString("token", "none"));
    }

    /// <summary>From 2038 on, the time in seconds since 1970 does not fit into 32 bits.</summary>
    [Fact]
    public void WriteTimesAfter2038AreStored()
    {
        // This time is 2208988800 seconds, above the 32-bit maximum of 2147483647. It is set
        // before the write, which records it.
        _host.Now = new DateTimeOffset(2040, 1, 1, 0, 0, 0, TimeSpan.Zero);
        _store.SetInt("eggs", 1, flush: false);
        using var database = OpenDatabase();
        using var command = database.CreateCommand();
        command.CommandText = "select updatedAt from KeyValuePair";
        Assert.Equal(_host.Now.ToUnixTimeSeconds(), command.ExecuteScalar());
    }

    /// <summary>A directory with the name of the database prevents its creation.</summary>
    [Fact]
    public void AStoreWithoutADatabaseReturnsDefaults()
    {
        // The store must release the file before it can be deleted and replaced by a directory.
        _store.Dispose();
        File.Delete(DatabasePath);
        Directory.CreateDirectory(DatabasePath);
        using var brokenStore = new SqlitePrefsAdapter();
        // Neither the constructor nor this write may throw. The value is simply lost, so the read
        // below returns 3.
        brokenStore.SetInt("eggs", 1, flush: true);
        Assert.Equal(3, brokenStore.GetInt("eggs", 3));
        Assert.False(brokenStore.HasKey("eggs"));
        Assert.Empty(brokenStore.GetKeys());
    }

    private SqliteConnection OpenDatabase()
    {
        // Without pooling, disposing the connection really closes the file, which ends its locks
        // and lets the folder be deleted.
        var connection = new SqliteConnection($"Data Source={DatabasePath};Pooling=false");
        connection.Open();
        return connection;
    }
}
