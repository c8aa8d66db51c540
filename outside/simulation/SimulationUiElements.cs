using Nexo;

namespace Outside.Simulation;

/// <summary>UI elements of the simulated dialogs.</summary>
internal static class SimulationUiElements
{
    extension(Ui)
    {
        /// <summary>Creates left-aligned text that fills the width of its container. Longer text is wrapped.</summary>
        public static UiBuilder Paragraph(string text, TextStyle style) => Ui.Text(text, style).FillWidth().With<Label>(static label =>
        {
            label.Wraps = true;
            label.Alignment = TextAlignment.Left;
        });
    }
}
