/*
 * Checks that data of old installations is taken over, and what happens if it is damaged or
 * absent. Each test prepares files in the data folder of a headless host, then calls OpenData,
 * where a new FilePersistence stands for one run of the game. WriteSignedFile creates the
 * encrypted data file and a second file with its signature. The collected log shows whether the
 * values came from the old file or from elsewhere.
 */
using Nexo;
using Vrelworks.Framework.Core.Crypto;
using Vrelworks.Framework.Core.File;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Prototype.Util;
using Xunit;

namespace Game.Tests;

/// <summary>Tests reading the data of an old installation.</summary>
public sealed class FilePersistenceTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly List<string> _log = [];

    public FilePersistenceTests() => EngineConsole.MessageLogged += (message, _, _) => _log.Add(message);

    public void Dispose() => _host.Dispose();

    [Fact]
    public void TheLastLineOfASignedFileIsUsed()
    {
        // The signature covers both lines, but only the last one supplies values, so gold is 7 and
        // not 5. The flag is stored as the text "True" and must still be read as a boolean.
        WriteSignedFile("""{"gold": "5"}""", """{"gold": "7", "isOld": "True"}""");
        var data = OpenData();
        Assert.Equal(7, data.GetInt("gold", 0));
        Assert.True(data.GetBool("isOld", false));
        Assert.Contains(_log, IsRestoreMessage);

        // This key is added only if there is no readable file.
        Assert.False(data.HasKey("is_old_data_migrated"));
    }

    [Fact]
    public void TheKeyOfOldFilesCanBeConfigured()
    {
        const string KeyVariable = "ORCHADO_OLD_SAVE_KEY";
        WriteSignedFile("""{"gold": "7"}""");
        try
        {
            // The file is encrypted with the usual key, so another key cannot read it.
            System.Environment.SetEnvironmentVariable(KeyVariable, new string('x', 32));
            Assert.False(OpenData().HasKey("gold"));
        }
        finally
        {
            // The variable applies to the whole process, so it is cleared even if the assertion
            // fails. Otherwise later tests would read their files with the wrong key.
            System.Environment.SetEnvironmentVariable(KeyVariable, null);
        }

        // The failed attempt must leave the old file usable, since the same file is read here with
        // the usual key.
        Assert.Equal(7, OpenData().GetInt("gold", 0));
    }

    [Fact]
    public void ADamagedFileIsReplacedByTheCopyOfTheLastRun()
    {
        // This is 1,099,511,627,776, which does not fit into 32 bits, so a conversion to int on
        // the way would be noticed.
        const long BestScore = 1L << 40;
        var dataOfFirstRun = OpenData();
        dataOfFirstRun.SetFloat("speed", 1.5f, flush: false);
        // Only this call flushes, and the second run must also find the speed, so a flush has to
        // write earlier changes too.
        dataOfFirstRun.SetLong("best", BestScore, flush: true);

        // After the damage, the signature of the old file no longer matches.
        WriteSignedFile("""{"best": "1"}""");
        File.AppendAllLines(Path.Combine(_host.DataFolder, "persist"), ["damaged"]);
        var dataOfSecondRun = OpenData();
        Assert.Equal(1.5f, dataOfSecondRun.GetFloat("speed", 0));
        Assert.Equal(BestScore, dataOfSecondRun.GetLong("best", 0));
        Assert.DoesNotContain(_log, IsRestoreMessage);

        // Without the copy, nothing is left.
        dataOfSecondRun.clearBackup();
        Assert.False(OpenData().HasKey("best"));
    }

    [Fact]
    public void ANewInstallationHasNoDataToMigrate() => Assert.Equal("true", OpenData().GetString("is_old_data_migrated", ""));

    [Fact]
    public void ListenersAreCalledImmediatelyAndAfterEachChange()
    {
        var data = OpenData();
        var names = new List<string>();
        data.AddKeyListener("name", RecordName);
        // The listener has already recorded "nobody" when it was added. This change adds "Ada",
        // while the other key and the change after the removal add nothing.
        data.SetString("name", "Ada", flush: false);
        data.SetString("another key", "Bob", flush: false);
        data.RemoveKeyListener("name", RecordName);
        data.SetString("name", "Cleo", flush: false);
        Assert.Equal(["nobody", "Ada"], names);

        void RecordName() => names.Add(data.GetString("name", "nobody"));
    }

    private static FilePersistence OpenData()
    {
        var data = new FilePersistence();
        data.Awake();
        return data;
    }

    private static bool IsRestoreMessage(string message) => message.Contains("Successfully restored", StringComparison.Ordinal);

    /// <summary>Writes an encrypted file as old versions of the game did, and its signature.</summary>
    private void WriteSignedFile(params string[] lines)
    {
        var key = Secrets.Get("old-save-key");
        var iv = Convert.FromHexString(Secrets.Get("old-save-iv"));
        var salt = Secrets.Get("old-save-salt");
        // Both writers stay open until the method returns, so a caller can append to the files
        // only afterwards.
        using var dataWriter = new EncryptedLocalWriter(Path.Combine(_host.DataFolder, "persist"), key, iv);
        Array.ForEach(lines, dataWriter.WriteLine);
        using var signatureWriter = new EncryptedLocalWriter(Path.Combine(_host.DataFolder, "persign"), key, iv);
        // The lines are joined without separators: for A and B, the hash covers salt, A, B and
        // salt.
        signatureWriter.WriteLine((salt + string.Concat(lines) + salt).ToMD5());
    }
}
