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
        WriteFile("""{"gold": "5"}""", """{"gold": "7", "isOld": "True"}""");
        var restored = Open();
        Assert.Equal(7, restored.GetInt("gold", 0));
        Assert.True(restored.GetBool("isOld", false));
        Assert.False(restored.HasKey("is_old_data_migrated"));
        Assert.Contains(_log, static message => message.Contains("Successfully restored", StringComparison.Ordinal));
    }

    [Fact]
    public void TheKeyOfOldFilesCanBeConfigured()
    {
        // The file is encrypted with the usual key, so another key cannot read it.
        const string Variable = "ORCHADO_OLD_SAVE_KEY";
        WriteFile("""{"gold": "7"}""");
        try
        {
            System.Environment.SetEnvironmentVariable(Variable, new string('x', 32));
            Assert.False(Open().HasKey("gold"));
        }
        finally
        {
            System.Environment.SetEnvironmentVariable(Variable, null);
        }

        Assert.Equal(7, Open().GetInt("gold", 0));
    }

    [Fact]
    public void ADamagedFileIsReplacedByTheCopyOfTheLastRun()
    {
        var first = Open();
        Assert.Equal("true", first.GetString("is_old_data_migrated", ""));
        first.SetFloat("speed", 1.5f, flush: false);
        first.SetLong("best", 1L << 40, flush: true);

        WriteFile("""{"best": "1"}""");
        File.AppendAllLines(Path.Combine(_host.DataFolder, "persist"), ["damaged"]);
        var second = Open();
        Assert.Equal(1.5f, second.GetFloat("speed", 0));
        Assert.Equal(1L << 40, second.GetLong("best", 0));
        Assert.DoesNotContain(_log, static message => message.Contains("Successfully restored", StringComparison.Ordinal));

        second.clearBackup();
        Assert.False(Open().HasKey("best"));
    }

    [Fact]
    public void ListenersAreCalledImmediatelyAndAfterEachChange()
    {
        var data = Open();
        var values = new List<string>();
        void Listen() => values.Add(data.GetString("name", "nobody"));
        data.AddKeyListener("name", Listen);
        data.SetString("name", "Ada", flush: false);
        data.SetString("other", "Bob", flush: false);
        data.RemoveKeyListener("name", Listen);
        data.SetString("name", "Cleo", flush: false);
        Assert.Equal(["nobody", "Ada"], values);
    }

    private static FilePersistence Open()
    {
        var opened = new FilePersistence();
        opened.Awake();
        return opened;
    }

    private void WriteFile(params string[] lines)
    {
        var key = Secrets.Get("old-save-key");
        var iv = Convert.FromHexString(Secrets.Get("old-save-iv"));
        var salt = Secrets.Get("old-save-salt");
        using var data = new EncryptedLocalWriter(Path.Combine(_host.DataFolder, "persist"), key, iv);
        Array.ForEach(lines, data.WriteLine);
        using var signature = new EncryptedLocalWriter(Path.Combine(_host.DataFolder, "persign"), key, iv);
        signature.WriteLine((salt + string.Concat(lines) + salt).ToMD5());
    }
}
