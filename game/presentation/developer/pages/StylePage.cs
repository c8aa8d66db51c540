using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows samples of the game's UI elements in front of the farm, and a simulated full-screen overlay.</summary>
internal sealed class StylePage : DeveloperPage
{
    public override string Name => "House style";

    public override bool IsNarrow => true;

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.Heading("While the farm runs");
        yield return Ui.Buttons(
            columnCount: 1, [.. Sampler.Pages.Select(static page => (page.Name, (Action)(() => CloseConsoleAndRun(page.Show))))]);
        yield return Ui.Heading("While the farm is paused");
        yield return Ui.Buttons(columnCount: 1, ("Simulated overlay", SimulatorOverlay.Open));
    }
}
