using System.Text;
using Kit;
using Nexo;
using Outside.Practice;

namespace Outside.Pages;

/// <summary>A page on a sheet that fills the screen. Lines that begin with "#" are headlines.</summary>
internal sealed class PageWindow
{
    private const float Highest = 1300;
    private readonly Uri _address;
    private readonly Dialog _dialog;
    private SceneObject _room = null!;

    private PageWindow(Uri address, Action close)
    {
        _address = address;
        _dialog = new Dialog(address.Host, width: 1000) { Refused = close };
    }

    public static void Open(Uri address) => Cover.Show(cover => new PageWindow(address, () => cover.Close()).Build());

    private static string Format(string page)
    {
        var text = new StringBuilder();
        foreach (var line in page.Split('\n'))
        {
            text.Append(line.TrimStart('#') is var headline && headline.Length < line.Length ? $"<b>{headline.Trim()}</b>" : line).Append('\n');
        }

        return text.ToString().TrimEnd();
    }

    private UiPart Build()
    {
        var window = _dialog.Build(Ui.Column(gap: 30).Wide().Out(out _room).Children(Ui.Wait()));
        _ = Load();
        return window;
    }

    private async Task Load()
    {
        var page = await PracticeServer.Read(_address.AbsoluteUri, Device.Culture.Name);
        if (!_dialog.IsOpen)
        {
            return;
        }

        if (page != null)
        {
            _room.Refill(Ui.Reading(Format(page), Highest));
        }
        else
        {
            _room.Refill(
                Ui.Text("The page does not open. Are you connected to the internet?", Looks.Body).Wrap(760),
                Ui.Answers(Ui.Button("Try again", Looks.Green).OnClick(TryAgain)));
        }
    }

    private void TryAgain()
    {
        _room.Refill(Ui.Wait());
        _ = Load();
    }
}
