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
        PreferencesBase preferences = usesEngine ? new NexoPreferences() : new InMemoryPreferences();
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
        Assert.Equal(9, preferences.GetInt("-", 9));
        Assert.Equal(9L, preferences.GetLong("-", 9));
        Assert.Equal(0.5, preferences.GetDouble("-", 0.5));
        Assert.Equal("none", preferences.GetString("-", "none"));
        Assert.True(preferences.GetBool("-", defaultVal: true));

        preferences.SetString("int", "1");
        Assert.Equal(0, preferences.GetInt("int"));

        preferences.Save();
        Assert.False(preferences.IsChanged);

        preferences.DeleteKey("absent");
        Assert.True(preferences.IsChanged);

        preferences.DeleteKey("text");
        Assert.False(preferences.HasKey("text"));

        preferences.DeleteAll();
        Assert.False(preferences.HasKey("flag"));
        Assert.Empty(LoggedMessages);
    }

    [Fact]
    public void EnginePreferencesStoreLongsAsText()
    {
        var preferences = new NexoPreferences();
        preferences.SetLong("long", -5);
        Assert.Equal("-5", Preferences.GetText("long"));

        preferences.SetString("long", " 42 ");
        Assert.Equal(42, preferences.GetLong("long"));

        preferences.SetString("long", "many");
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
        Assert.NotEmpty(files);
        Assert.DoesNotContain(files, file => AtomicFile.ReadText(file).Contains("secret-token"));
    }

    [Fact]
    public void ValuesThatCouldNotBeSavedRemainMarkedAsChanged()
    {
        var preferences = new NexoPreferences();
        GameLoop.Quit();
        preferences.SetInt("late", 1);
        preferences.Save();
        Assert.True(preferences.IsChanged);
    }

    [Fact]
    public void EnginePreferencesRejectAnEmptyKey()
    {
        var preferences = new NexoPreferences();
        Assert.Equal(9, preferences.GetInt("", 9));

        preferences.SetInt("", 1);
        Assert.False(preferences.IsChanged);
        Assert.Equal(2, LoggedMessages.Length);
    }
}
