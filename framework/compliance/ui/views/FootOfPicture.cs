using System.Numerics;
using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>
/// Positions a dialog beside the image of the start screen in wide windows, and below the image in all others. There, the dialog is as large as on a
/// portrait screen.
/// </summary>
internal sealed class FootOfPicture : Component
{
    private const float AboveEdge = 80;
    private Canvas _canvas = null!;
    private Rectangle _sheet = null!;

    protected override void OnCreated()
    {
        _canvas = Object.GetInParents<Canvas>()!;
        _sheet = Object.Child(0).Get<Rectangle>()!;
        Follow();
    }

    protected override void OnUpdate() => Follow();

    private void Follow()
    {
        var picture = _canvas.Size / Canvas.Reference;
        var scale = Layout.IsWide ? 1 : MathF.Min(picture.X, picture.Y);
        _sheet.AnchorMin = _sheet.AnchorMax = _sheet.Pivot = Layout.IsWide ? Anchor.Center : Anchor.Bottom;
        _sheet.Object.LocalScale = new Vector3(scale, scale, 1);
        _sheet.AnchoredPosition = Layout.IsWide ? new Vector2(Halves.Middle, 0) : new Vector2(0, AboveEdge * scale);
    }
}
