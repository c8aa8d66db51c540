using System.Numerics;
using Nexo;

namespace Kit;

/// <summary>
/// Puts answers side by side where there is room, and else below one another, the last one first: captions are of any length in other
/// languages.
/// </summary>
internal sealed class DialogButtons : Component
{
    private const float Gap = 30;
    private const float Sides = 80;

    /// <summary>The most welcome one.</summary>
    public Pressable? Main { get; private set; }

    private float Room => Object.Get<Rectangle>()!.Size.X;

    protected override void OnCreated()
    {
        var answers = Object.Children.Select(static answer => answer.Get<Rectangle>()!).ToArray();
        Main = answers[^1].Object.Get<Pressable>();
        var widths = Array.ConvertAll(answers, static answer => answer.Size.X);
        var gaps = (answers.Length - 1) * Gap;
        if (widths.Sum() + gaps > Room)
        {
            Stack(answers);
            return;
        }

        // If possible, no answer is smaller than the others.
        if ((widths.Max() * answers.Length) + gaps <= Room)
        {
            Array.ForEach(answers, answer => (answer.FitsWidth, answer.SizeDelta) = (false, new Vector2(widths.Max(), 0)));
        }

        Object.Add(new Row { Gap = Gap, Stretches = true });
    }

    private void Stack(Rectangle[] answers)
    {
        Array.ForEach(answers, static answer => answer.Object.MoveTo(0));
        foreach (var caption in Object.GetAllInChildren<Label>(true))
        {
            caption.Rectangle.Widest = Room - Sides;
            caption.Wraps = caption.HasEvenLines = true;
        }

        Object.Add(new Column { Gap = Gap / 2, Stretches = true });
    }
}
