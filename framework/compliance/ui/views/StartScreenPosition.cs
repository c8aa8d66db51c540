using System.Numerics;
using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>
/// Positions a dialog beside the start screen's image in wide windows, and below the image in all others. Below the image, the dialog has
/// the size that it has on portrait screens.
/// </summary>
internal sealed class StartScreenPosition : Component
{
    private const float BottomMargin = 80;
    private Canvas _canvas = null!;
    private UiTransform _panel = null!;

    protected override void OnCreated()
    {
        _canvas = Object.GetInParents<Canvas>()!;
        _panel = Object.GetChild(0).Get<UiTransform>()!;
        UpdatePosition();
    }

    protected override void OnUpdate() => UpdatePosition();

    private void UpdatePosition()
    {
        var relativeSize = _canvas.Size / Canvas.ReferenceSize;
        var scale = Layout.IsWide ? 1 : MathF.Min(relativeSize.X, relativeSize.Y);
        var anchor = Layout.IsWide ? Anchor.Center : Anchor.Bottom;
        _panel.AnchorMin = anchor;
        _panel.AnchorMax = anchor;
        _panel.Pivot = anchor;
        _panel.Object.LocalScale = new Vector3(scale, scale, 1);
        _panel.AnchoredPosition = Layout.IsWide ? new Vector2(LeftSideImage.OffsetToHalfCenter, 0) : new Vector2(0, BottomMargin * scale);
    }
}
