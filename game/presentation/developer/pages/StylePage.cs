using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows the elements of the UI style above the farm, and a simulated full-screen overlay.</summary>
internal sealed class StylePage : DeveloperPage
{
    public override string Name => "House style";

    public override bool IsNarrow => true;

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.Heading("Over the running farm");
        yield return Ui.Buttons(1, [.. Sampler.Pages.Select(static page => (page.Name, (Action)(() => Show(page.Show))))]);
        yield return Ui.Heading("Over the waiting farm");
        yield return Ui.Buttons(1, ("Practice cover", SimulatorOverlay.Open));
    }

    private static void Show(Action page)
    {
        DeveloperPanel.Close();
        page();
    }
}
