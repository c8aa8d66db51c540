/*
 * Checks how TutorialJsonParser turns placeholders in lesson text into numbers or JSON positions.
 * The constructor builds a scene with two elements of known position and registers them in the
 * context. The theories then pass text through Parse and, for names that it could not resolve,
 * through ReplaceUnknown. Error messages gathered in _errors show which of the two steps reports a
 * problem.
 */
using MenuSystem;
using Nexo;
using Vrelworks.DataBinding.Core;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Tutorial;

/// <summary>
/// Tests the placeholders in the data of lessons. For example, <c>*[[corner]x+40]*</c> is the horizontal position of the UI element
/// "corner", plus 40.
/// </summary>
public sealed class PlaceholderTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly Context _context = new() { contextName = "ui" };
    private readonly List<string> _errors = [];

    /// <summary>Creates two UI elements, one in the centre of the screen, (0, 0), and one in its lower left corner, (-540, -960).</summary>
    public PlaceholderTests()
    {
        var canvas = Ui.Canvas("interface").With(_context).With<MenuManager>(menus => menus.Enabled = false).Children(
            Ui.Box("middle").Size(100, 100).StoreIn(out var middle),
            Ui.Box("corner").Size(0, 0).BottomLeft().StoreIn(out var corner)).AddToScene();
        // A placeholder gives the name without the prefix: [corner] is found under
        // "tutorialref.corner". Nothing is registered for "corner_1", so it stays unresolved
        // although "corner" exists.
        _context.SetValue("tutorialref.middle", middle);
        _context.SetValue("tutorialref.corner", corner);
        SceneObject.Create("Main").Add<Main>().menuManager = canvas.Get<MenuManager>()!;
        // Subscribed after the scene is built, so errors logged during the setup do not count.
        EngineConsole.MessageLogged += (message, _, kind) =>
        {
            if (kind == MessageKind.Error)
            {
                _errors.Add(message);
            }
        };
    }

    public void Dispose() => _host.Dispose();

    [Theory]
    [InlineData("*[[middle]]*", """{"x":0.0,"y":0.0}""")]
    [InlineData("*[[corner]]*", """{"x":-540.0,"y":-960.0}""")]
    [InlineData("*[[corner]x]*", "-540")]
    [InlineData("[*[[corner]y]*, *[[corner]y]*]", "[-960, -960]")]
    [InlineData("*[[corner]x-40]*", "-580")]
    [InlineData("*[[corner]x+40]*", "-500")]
    [InlineData("*[[corner]y/7]*", "-137.1429")]
    [InlineData("*[[corner]y*2]*", "-1920")]
    [InlineData("*[[corner_1]x]*", "*[[corner_1]x]*")]
    public void NamesAreReplacedByPositions(string text, string expected)
    {
        // For example, y/7 is -960 / 7 = -137.142857..., which is written as -137.1429.
        Assert.Equal(expected, TutorialJsonParser.Parse(_context, text));
        // This also holds for "corner_1": Parse leaves an unknown name without logging an error.
        Assert.Empty(_errors);
    }

    /// <summary>The parser leaves unknown names unchanged, and a second step replaces them.</summary>
    [Theory]
    [InlineData("*[[nobody]]*", "*[[nobody]]*", """{"x":0.0,"y":0.0}""")]
    [InlineData("*[[nobody]x]*", "*[[nobody]x]*", "0")]
    [InlineData("*[[nobody]x+3]*", "*[[nobody]x+3]*", "0")]
    [InlineData("*[[corner]z]*", "0", "0")]
    [InlineData("*[[corner]x/0]*", "0", "0")]
    public void AnUnknownNameIsReplacedByZero(string text, string expectedAfterParsing, string expectedAtTheEnd)
    {
        // With a known name, an unknown axis (z) or a division by zero already gives 0 here, so
        // ReplaceUnknown has nothing left to change.
        var parsedText = TutorialJsonParser.Parse(_context, text);
        Assert.Equal(expectedAfterParsing, parsedText);
        Assert.Equal(expectedAtTheEnd, TutorialJsonParser.ReplaceUnknown(parsedText));
    }

    [Fact]
    public void AnUnknownNameIsReported()
    {
        TutorialJsonParser.ReplaceUnknown("*[[nobody]x]*");
        // Single fails unless exactly one error was logged, so a repeated report would break this
        // test too.
        Assert.Contains("nobody", Assert.Single(_errors), StringComparison.Ordinal);
    }
}
