using System.Numerics;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Keeps a sheet below the picture of an upright screen, and as large as on one, also where a wide window has larger sheets.</summary>
internal sealed class FootOfPicture : Component
{
    private const float AboveEdge = 80;
    private Canvas _canvas = null!;
    private Rectangle _sheet = null!;

    protected override void OnCreated()
    {
        _canvas = Object.GetInParents<Canvas>()!;
        _sheet = Object.Child(0).Get<Rectangle>()!;
        _sheet.AnchorMin = _sheet.AnchorMax = _sheet.Pivot = Anchor.Bottom;
        Follow();
    }

    protected override void OnUpdate() => Follow();

    private void Follow()
    {
        var picture = _canvas.Size / Canvas.Reference;
        var scale = MathF.Min(picture.X, picture.Y);
        _sheet.Object.LocalScale = new Vector3(scale, scale, 1);
        _sheet.AnchoredPosition = new Vector2(0, AboveEdge * scale);
    }
}
