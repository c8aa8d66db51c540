/*
 * Draws text blocks straight into one reused draw list, without a host or a scene. DrawAll draws
 * 100 labels and first gives new texts to as many of them as requested, while Draw handles the
 * single paragraph. Labels and paragraph take their next text from the same running index, which
 * is not reset between measurements.
 */
using System.Globalization;
using System.Numerics;
using Nexo;

namespace Benchmarks;

/// <summary>Measures the cost of drawing text in a frame.</summary>
internal sealed class LabelTopic : Topic
{
    private static readonly Rect Area = new(100, 100, 400, 80);
    /// <summary>
    /// The texts are made in advance so that formatting does not count; for example, 7 gives
    /// 259.7k.
    /// </summary>
    private static readonly string[] Numbers =
        [.. Enumerable.Range(0, 1000).Select(static i => string.Create(CultureInfo.InvariantCulture, $"{i * 37}.{i % 10}k"))];
    private readonly DrawList _drawList = new();
    private int _nextTextIndex;

    public override string Name => "labels";

    public override void Run(ResultTable table)
    {
        var labels = Enumerable.Range(0, 100).Select(i => new TextBlock { Text = $"Label {i}", OutlineWidth = 4 }).ToArray();
        table.Measure("100 labels with outline, unchanged", () => DrawAll(labels, changedCount: 0));
        table.Measure("100 labels with outline, 10 of them changed", () => DrawAll(labels, changedCount: 10));

        var paragraph = new TextBlock { Wraps = true, AdaptsFontSize = true };
        table.Measure("a changed paragraph that is fitted to its area", () =>
        {
            paragraph.Text = _nextTextIndex++ % 2 == 0
                ? "Drag a seed onto the soil, merge two of a kind, and watch the <color=#fd7a28>carrots</color> grow."
                : "Watch a short video to <size=54>double</size> your harvests for the next 5 minutes.";
            Draw(paragraph);
        });
    }

    private void DrawAll(TextBlock[] labels, int changedCount)
    {
        // Without the reset, the content of earlier passes would stay in the list.
        _drawList.Reset(Matrix3x2.Identity, new Rect(0, 0, Screen.Width, Screen.Height), 1);
        for (var i = 0; i < labels.Length; i++)
        {
            if (i < changedCount)
            {
                // Ten changes per pass go through the 1,000 texts in 100 passes, so a label gets a
                // different text each time.
                labels[i].Text = Numbers[_nextTextIndex++ % Numbers.Length];
            }

            labels[i].Draw(_drawList, Area, Matrix3x2.Identity, Color.White);
        }
    }

    private void Draw(TextBlock label)
    {
        _drawList.Reset(Matrix3x2.Identity, new Rect(0, 0, Screen.Width, Screen.Height), 1);
        label.Draw(_drawList, Area, Matrix3x2.Identity, Color.White);
    }
}
