using System.Globalization;
using System.Text;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows the options of the debug console beside the running game. The developers' key opens and closes it.</summary>
public sealed class DeveloperPanel : Component
{
    private const string Name = "developer panel";

    /// <summary>Above everything, so that developers can look into what lies over the game.</summary>
    private const int Order = 2000;
    private static readonly TextLook Option = Looks.Small with { Size = 28 };
    private readonly List<(DebugOption Option, TextField Field)> _numbers = [];

    public static void Listen()
    {
        DebugConsole.Add(new OutsidePage());
        HostInput.KeyPressed += static key =>
        {
            if (key == Key.Developer)
            {
                OpenOrClose();
            }
        };
    }

    protected override void OnEnabled()
    {
        DebugConsole.ValueChanged += Refresh;
        Refresh("");
    }

    protected override void OnDisabled() => DebugConsole.ValueChanged -= Refresh;

    private static void OpenOrClose()
    {
        if (SceneObject.Find(Name) is { } open)
        {
            open.Destroy();
        }
        else
        {
            Build().Wake();
        }
    }

    private static UiPart Build()
    {
        var panel = new DeveloperPanel();
        var pages = DebugConsole.Options.GroupBy(static option => option.Category);
        return Ui.Canvas(Name).With<Canvas>(static canvas => canvas.SortingOrder = Order).With(panel).Children(
            Ui.Box("sheet", Looks.Card).Width(520).Left(10).Tall(200, 200).Children(
                Ui.Scroll("options").Fill(20, 24, 20).Column(gap: 12).Children([.. pages.Select(panel.Page)])));
    }

    private SceneObject Page(IGrouping<string, DebugOption> options) =>
        Ui.Column(gap: 8).Wide().Children([
            Ui.Text(options.Key, Looks.Small).Wrap(460),
            .. options.Select(option => (SceneObject)(option.IsAction ? Action(option) : Value(option)))]);

    private UiPart Action(DebugOption option) =>
        Ui.Box(option.Name, Looks.Cream).Wide().Height(70).Children(
            Ui.Text(option.Name, Option).Fill(20, 8, 14).Shrinks())
            .OnClick(() =>
            {
                option.Run();
                Refresh(option.Name);
            });

    private UiPart Value(DebugOption option)
    {
        var number = Ui.Field("", out var field).Right(10).Size(220, 74);
        field.Allows = static character => Rune.IsDigit(character) || character.Value == '-';
        field.Submitted += typed => Take(option, typed);
        _numbers.Add((option, field));
        return Ui.Box(option.Name, Looks.Dent).Wide().Height(84).Children(
            Ui.Text(option.Name, Option).Left(20).Width(220).Height(50).Shrinks(),
            number);
    }

    private void Take(DebugOption option, string typed)
    {
        if (int.TryParse(typed, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number))
        {
            option.Value = number;
        }

        Refresh(option.Name);
    }

    private void Refresh(string changed)
    {
        foreach (var (option, field) in _numbers)
        {
            field.Text = option.Value.ToString(CultureInfo.InvariantCulture);
        }
    }
}
