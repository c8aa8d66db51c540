/*
 * Fills a scroll view with cells and empties it again; Show only appends, so a caller that wants
 * to replace the list calls Clear first.
 */
using System.Numerics;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>A scrollable list of entries.</summary>
public sealed class SelectionsPanel
{
    public SceneObject panel = null!;
    public ScrollView scrollView = null!;

    internal void Show(IEnumerable<SceneObject?> cells)
    {
        foreach (var cell in cells)
        {
            cell?.SetParent(scrollView.Content!.Object);
            cell?.AddToScene();
        }

        scrollView.Stop();
        scrollView.Content!.AnchoredPosition = Vector2.Zero;
    }

    internal void Clear()
    {
        // The copy keeps the loop independent of the child collection, which destroying cells may
        // change.
        foreach (var cell in scrollView.Content!.Object.Children.ToArray())
        {
            cell.Destroy();
        }
    }
}
