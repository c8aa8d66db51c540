/*
 * Checks the two kinds of preferences, NexoPreferences on top of the engine and
 * InMemoryPreferences without it. Tests that take usesEngine run against both through
 * CreatePreferences, so the two must agree on types, defaults, deletion and the IsChanged flag.
 * The remaining tests cover what only the engine's version does: storing long numbers as text,
 * writing to disk and refusing empty keys.
 */
using Nexo;
using Quenza.Core.NexoUtil;
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Kernel;

public class PreferencesTests : PublisherTestBase
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ValuesOfEveryTypeAreStored(bool usesEngine)
    {
        var preferences = CreatePreferences(usesEngine);
        // The values are chosen to expose lossy storage: the lowest integers, fractions that have
        // no exact binary form, and text with a non-ASCII letter and a line break. 0.1 + 0.2 is
        // 0.30000000000000004, which rounding to fewer digits would turn into 0.3.
        preferences.SetInt("int", int.MinValue);
        preferences.SetLong("long", long.MinValue);
        preferences.SetFloat("float", 0.1f);
        preferences.SetDouble("double", 0.1 + 0.2);
        preferences.SetString("text", "ü\n");
        preferences.SetBool("flag", val: true);

        Assert.Equal(int.MinValue, preferences.GetInt("int"));
        Assert.Equal(long.MinValue, preferences.GetLong("long"));
        Assert.Equal(0.1f, preferences.GetFloat("float"));
        Assert.Equal(0.1 + 0.2, preferences.GetDouble("double"));
        Assert.Equal("ü\n", preferences.GetString("text"));
        Assert.True(preferences.GetBool("flag"));
        Assert.Empty(LoggedMessages);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AMissingValueIsReplacedByTheDefault(bool usesEngine)
    {
        var preferences = CreatePreferences(usesEngine);
        Assert.Equal(9, preferences.GetInt("missing", 9));
        Assert.Equal(9L, preferences.GetLong("missing", 9));
        Assert.Equal(0.5, preferences.GetDouble("missing", 0.5));
        Assert.Equal("none", preferences.GetString("missing", "none"));
        Assert.True(preferences.GetBool("missing", defaultVal: true));
        Assert.Empty(LoggedMessages);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AValueOfAnotherTypeIsIgnored(bool usesEngine)
    {
        var preferences = CreatePreferences(usesEngine);
        preferences.SetString("number", "1");
        // Text is not parsed as a number, even when it looks like one. The caller gets the
        // default, here 0, and nothing is logged.
        Assert.Equal(0, preferences.GetInt("number"));
        Assert.Empty(LoggedMessages);
    }

    /// <summary>Deleting a missing key also counts as a change.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ValuesCanBeSavedAndDeleted(bool usesEngine)
    {
        var preferences = CreatePreferences(usesEngine);
        preferences.SetString("text", "a");
        preferences.SetBool("flag", val: true);
        Assert.True(preferences.IsChanged);

        preferences.Save();
        // IsChanged tells whether there is something left to save, so a successful Save clears it.
        Assert.False(preferences.IsChanged);

        preferences.DeleteKey("missing");
        Assert.True(preferences.IsChanged);

        preferences.DeleteKey("text");
        Assert.False(preferences.HasKey("text"));
        Assert.True(preferences.HasKey("flag"));

        preferences.DeleteAll();
        Assert.False(preferences.HasKey("flag"));
        Assert.Empty(LoggedMessages);
    }

    [Fact]
    public void EnginePreferencesStoreLongNumbersAsText()
    {
        var preferences = new NexoPreferences();
        preferences.SetLong("long", -5);
        Assert.Equal("-5", Preferences.GetText("long"));

        // Because a long number is kept as text, text written under the same key can be read as
        // one, and spaces around it are accepted. GetInt, in contrast, ignores text.
        preferences.SetString("long", " 42 ");
        Assert.Equal(42, preferences.GetLong("long"));

        preferences.SetString("long", "not a number");
        // Text that cannot be parsed gives the default, but unlike a missing key it is also
        // logged.
        Assert.Equal(7, preferences.GetLong("long", 7));
        Assert.StartsWith("FormatException: ", Assert.Single(LoggedMessages));
    }

    [Fact]
    public void TextIsNotReadableOnDisk()
    {
        var preferences = new NexoPreferences();
        preferences.SetString("account", "secret-token");
        preferences.Save();

        var files = Directory.GetFiles(Host.DataFolder, "*", SearchOption.AllDirectories);
        // Without this check, the next one would also pass if Save had written no file at all.
        Assert.NotEmpty(files);
        Assert.DoesNotContain(files, static file => AtomicFile.ReadText(file).Contains("secret-token", StringComparison.Ordinal));
    }

    [Fact]
    public void ValuesThatCouldNotBeSavedRemainMarkedAsChanged()
    {
        var preferences = new NexoPreferences();
        // Nothing can be saved after the game has quit.
        GameLoop.Quit();
        // The value is accepted in memory. IsChanged has to stay true after the failed Save, so
        // that a caller can tell that the value has not reached the disk.
        preferences.SetInt("late", 1);
        preferences.Save();
        Assert.True(preferences.IsChanged);
    }

    [Fact]
    public void EnginePreferencesRejectAnEmptyKey()
    {
        var preferences = new NexoPreferences();
        // An empty key never throws: reading gives the default and writing changes nothing.
        Assert.Equal(9, preferences.GetInt("", 9));

        preferences.SetInt("", 1);
        Assert.False(preferences.IsChanged);

        // Both calls are reported.
        const string EmptyKeyMessage = "Precondition Failed! String is null or empty when it's supposed to be not null or empty.";
        Assert.Equal([EmptyKeyMessage, EmptyKeyMessage], LoggedMessages);
    }

    /// <summary>
    /// Returns the common base type, so a shared test cannot use members that only one of the two
    /// has.
    /// </summary>
    private static PreferencesBase CreatePreferences(bool usesEngine) => usesEngine ? new NexoPreferences() : new InMemoryPreferences();
}
