using System.Text.RegularExpressions;
using Nexo;

namespace Kit;

/// <summary>What the player reads, answers and waits for.</summary>
public static partial class HouseParts
{
    private static readonly string[] Waiting = ["fruits/tomato", "fruits/carrot", "fruits/blueberry"];

    extension(Ui)
    {
        /// <summary>A text of any length. It takes at most so much room and scrolls beyond it, while what stands below it stays in sight.</summary>
        /// <param name="follow">Told the id of a link that is followed: <c>&lt;link="terms"&gt;our terms&lt;/link&gt;</c>.</param>
        public static UiBuilder Reading(string text, float highest, Action<string>? follow = null)
        {
            var reading = Ui.Linked(text, Styles.Reading, follow).Wide()
                .With<Label>(static label => (label.Wraps, label.Alignment) = (true, TextAlignment.Left));
            return Ui.Scroll("reading").Wide().Pad(new Insets(0, 12, 36, 0)).GrowTo(highest).Column().With<ListEdges>().With<ScrollMark>().Children(reading);
        }

        /// <summary>A text whose links are seen as such.</summary>
        /// <inheritdoc cref="Reading"/>
        public static UiBuilder Linked(string text, TextStyle look, Action<string>? follow)
        {
            var part = Ui.Text(LinkTag().Replace(text, "$1<color=#c4500c><b>$2</b></color></link>"), look).Out(out Label label);
            if (follow != null)
            {
                label.LinkClicked += follow;
            }

            return part;
        }

        /// <summary>Says plainly what something is, such as a practice shop.</summary>
        public static UiBuilder Badge(string text) =>
            Ui.Box(text, Styles.GreenBadge with { Padding = new Insets(34, 14, 34, 18) }).Row().Children(Ui.Text(text, Styles.Tag).Shrinks(730));

        /// <summary>The answers below a question, the most welcome one last. Where they do not fit side by side, they stand below one another.</summary>
        public static UiBuilder Answers(params ReadOnlySpan<SceneObject?> answers) => Ui.Box("answers").Wide().With<DialogButtons>().Children(answers);

        /// <summary>Shows that something is on its way, for as long as nobody knows how long.</summary>
        public static UiBuilder Wait() => Ui.Row(gap: 26).Pad(new Insets(0, 50, 0, 10)).With<Hopping>().Children(
            [.. Waiting.Select(static fruit => (SceneObject?)Ui.Box(fruit).Size(84, 84).Children(
                Ui.Image(fruit).Size(84, 84).With<GraphicGroup>()))]);

        /// <summary>Shows how much of something is done.</summary>
        /// <param name="done">Its <see cref="Image.FillAmount"/> says it.</param>
        public static UiBuilder Progress(out Image done) =>
            Ui.Box("progress", Styles.Bar).Wide().Height(48).Children(
                Ui.Box("done", Styles.GreenBar).Fill().Out(out done));
    }

    [GeneratedRegex("(<link=[^>]*>)(.*?)</link>", RegexOptions.Singleline)]
    private static partial Regex LinkTag();
}
