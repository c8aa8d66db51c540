using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Lets the long text of a dialog fill the remaining height of the screen. Longer texts can be scrolled.</summary>
internal sealed class LongTextFitter : Component
{
    public const float MinimumHeight = 180;

    /// <summary>The space above and below the dialog, including the ribbon with its title, in canvas units.</summary>
    private const float Margins = 150;

    private Canvas _canvas = null!;
    private UiTransform _panel = null!;
    private ScrollHeightFitter? _longText;

    protected override void OnCreated()
    {
        _canvas = Object.GetInParents<Canvas>()!;
        _panel = Object.GetChild(0).Get<UiTransform>()!;
        _longText = Object.GetInChildren<ScrollHeightFitter>(true);
    }

    protected override void OnLateUpdate()
    {
        if (_longText != null)
        {
            var otherContentHeight = _panel.Size.Y - _longText.Object.Get<UiTransform>()!.Size.Y;
            _longText.MaxHeight = MathF.Max(MinimumHeight, _canvas.Size.Y - Margins - otherContentHeight);
        }
    }
}
