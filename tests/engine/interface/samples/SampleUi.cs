namespace Nexo.Tests.Samples;

/// <summary>UI elements that all sample menus share.</summary>
internal static class SampleUi
{
    extension(Ui)
    {
        /// <summary>Creates a window over the dimmed farm, with a title and a close button. Children are added to its column.</summary>
        public static UiBuilder Window(string title, float width, out Button closeButton)
        {
            var content = Ui.Column(gap: 44).FillWidth();
            return Ui.Box(title, SampleStyles.Backdrop).Fill().Children(
                Ui.Box("paper", SampleStyles.Paper).Width(width).Column().With<PopIn>().Children(
                    content,
                    Ui.Text(title, SampleStyles.Title).IgnoreLayout().Top(-42),
                    Ui.IconButton("ui/close", SampleStyles.Round).IgnoreLayout().TopRight(-24, -24).StoreIn(out closeButton)))
                .WithChildContainer(content);
        }
    }
}
