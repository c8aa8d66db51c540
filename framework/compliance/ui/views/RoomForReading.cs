using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Gives the long text of a dialog all the height that the screen has left. Longer texts can be scrolled.</summary>
internal sealed class RoomForReading : Component
{
    public const float Least = 180;

    /// <summary>The space above and below the dialog, including the ribbon with its title.</summary>
    private const float Margins = 150;

    private Canvas _canvas = null!;
    private Rectangle _sheet = null!;
    private GrowingList? _text;

    protected override void OnCreated()
    {
        _canvas = Object.GetInParents<Canvas>()!;
        _sheet = Object.Child(0).Get<Rectangle>()!;
        _text = Object.GetInChildren<GrowingList>(true);
    }

    protected override void OnLateUpdate()
    {
        if (_text != null)
        {
            var others = _sheet.Size.Y - _text.Object.Get<Rectangle>()!.Size.Y;
            _text.Highest = MathF.Max(Least, _canvas.Size.Y - Margins - others);
        }
    }
}
