using System.Numerics;
using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>
/// Keeps a sheet beside the first picture in a wide window, and below it in all others, there as large as on an upright screen.
/// </summary>
internal sealed class FootOfPicture : Component
{
    private const float AboveEdge = 80;
    private Canvas _canvas = null!;
    private Rectangle _sheet = null!;

    protected override void OnCreated()
    {
        _canvas = Object.GetInParents<Canvas>()!;
        _sheet = Object.GetChild(0).Get<Rectangle>()!;
        Follow();
    }

    protected override void OnUpdate() => Follow();

    private void Follow()
    {
        var picture = _canvas.Size / Canvas.ReferenceSize;
        var scale = Layout.IsWide ? 1 : MathF.Min(picture.X, picture.Y);
        _sheet.AnchorMin = _sheet.AnchorMax = _sheet.Pivot = Layout.IsWide ? Anchor.Center : Anchor.Bottom;
        _sheet.Object.LocalScale = new Vector3(scale, scale, 1);
        _sheet.AnchoredPosition = Layout.IsWide ? new Vector2(LeftHalfImage.HalfOffset, 0) : new Vector2(0, AboveEdge * scale);
    }
}
