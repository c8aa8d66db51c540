using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Gives the long text of a window all the height that the screen has left; beyond that one scrolls.</summary>
internal sealed class RoomForReading : Component
{
    public const float Least = 180;

    /// <summary>Above and below the sheet, with room for its ribbon.</summary>
    private const float Margins = 150;

    private Canvas _canvas = null!;
    private Rectangle _sheet = null!;
    private GrowingList? _text;

    protected override void OnCreated()
    {
        _canvas = Object.GetInParents<Canvas>()!;
        _sheet = Object.GetChild(0).Get<Rectangle>()!;
        _text = Object.GetInChildren<GrowingList>(true);
    }

    protected override void OnLateUpdate()
    {
        if (_text != null)
        {
            var others = _sheet.Size.Y - _text.Object.Get<Rectangle>()!.Size.Y;
            _text.MaxHeight = MathF.Max(Least, _canvas.Size.Y - Margins - others);
        }
    }
}
