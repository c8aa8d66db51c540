/*
 * Turns the screen's safe area into anchors between 0 and 1 on the UiTransform of the same object,
 * at creation and again whenever the area changes.
 */
using System.Numerics;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>Keeps its rectangle inside the safe area of the screen, away from notches and rounded corners.</summary>
public sealed class SafeAreaPanel : Component
{
    private UiTransform? Panel;
    private Rect LastSafeArea;

    protected override void OnCreated()
    {
        Panel = Object.Get<UiTransform>();
        if (Panel == null)
        {
            AdLogger.Error($"The safe area cannot be applied to '{Object.Name}', which has no UiTransform.");
            // ApplySafeArea uses Panel without a null check, so an object without a transform must
            // not go on receiving updates.
            Object.Destroy();
            return;
        }

        ApplySafeArea();
    }

    protected override void OnUpdate() => ApplySafeArea();

    private void ApplySafeArea()
    {
        var area = Screen.SafeArea;
        if (area == LastSafeArea)
        {
            return;
        }

        LastSafeArea = area;
        var screenSize = new Vector2(Screen.Width, Screen.Height);
        // On a screen 2000 high, an area from 100 to 1900 gives vertical anchors 0.05 and 0.95.
        Panel!.AnchorMin = new Vector2(area.X, area.Y) / screenSize;
        Panel.AnchorMax = new Vector2(area.Right, area.Top) / screenSize;
    }
}
