using System.Text.RegularExpressions;
using Nexo;

namespace Kit;

/// <content>Texts, dialog buttons and progress indicators.</content>
public static partial class HouseParts
{
    private static readonly string[] Waiting = ["fruits/tomato", "fruits/carrot", "fruits/blueberry"];

    extension(Ui)
    {
        /// <summary>Creates a long text that scrolls if it is higher than the given height.</summary>
        /// <param name="follow">
        /// Called with the ID of a clicked link, such as "terms" for <c>&lt;link="terms"&gt;our terms&lt;/link&gt;</c>.
        /// </param>
        public static UiBuilder Reading(string text, float highest, Action<string>? follow = null)
        {
            var reading = Ui.Linked(text, Styles.Reading, follow).Wide().With<Label>(static label =>
            {
                label.Wraps = true;
                label.Alignment = TextAlignment.Left;
            });
            return Ui.Scroll("reading").Wide().Pad(new Insets(0, 12, 36, 0)).GrowTo(highest).Column()
                .With<ListEdges>()
                .With<ScrollMark>()
                .Children(reading);
        }

        /// <summary>Creates a text with highlighted links.</summary>
        /// <inheritdoc cref="Reading"/>
        public static UiBuilder Linked(string text, TextStyle look, Action<string>? follow)
        {
            var highlightedText = LinkTag().Replace(text, "$1<color=#c4500c><b>$2</b></color></link>");
            var part = Ui.Text(highlightedText, look).Out(out Label label);
            if (follow != null)
            {
                label.LinkClicked += follow;
            }

            return part;
        }

        /// <summary>Creates a badge that clearly marks something, such as a simulated shop.</summary>
        public static UiBuilder Badge(string text) =>
            Ui.Box(text, Styles.GreenBadge with { Padding = new Insets(34, 14, 34, 18) }).Row().Children(
                Ui.Text(text, Styles.Tag).Shrinks(730));

        /// <summary>Creates the buttons of a dialog. The recommended button must be the last one.</summary>
        /// <remarks>If there is not enough space for a row, the buttons are arranged in a column.</remarks>
        public static UiBuilder Answers(params ReadOnlySpan<SceneObject?> answers) =>
            Ui.Box("answers").Wide().With<DialogButtons>().Children(answers);

        /// <summary>Creates an animation for waiting when the duration is unknown.</summary>
        public static UiBuilder Wait()
        {
            var fruits = Waiting.Select(static fruit => (SceneObject?)Ui.Box(fruit).Size(84, 84).Children(
                Ui.Image(fruit).Size(84, 84).With<GraphicGroup>()));
            return Ui.Row(gap: 26).Pad(new Insets(0, 50, 0, 10)).With<Hopping>().Children([.. fruits]);
        }

        /// <summary>Creates a progress bar.</summary>
        /// <param name="done">The filled part of the bar. Set its <see cref="Image.FillAmount"/> to the progress from 0 to 1.</param>
        public static UiBuilder Progress(out Image done) =>
            Ui.Box("progress", Styles.Bar).Wide().Height(48).Children(
                Ui.Box("done", Styles.GreenBar).Fill().Out(out done));
    }

    [GeneratedRegex("(<link=[^>]*>)(.*?)</link>", RegexOptions.Singleline)]
    private static partial Regex LinkTag();
}
