using System.Numerics;
using Nexo;

namespace Quenza.Ads;

/// <summary>Previews the icons of dynamic ad placements without the plug-in.</summary>
public static class EditorDAP
{
    private static readonly Rect WholeTexture = new(0, 0, 1, 1);

    /// <summary>Draws a texture over a UI element, in the same place as an ad placement's icon.</summary>
    public static void DrawDAPIcon(DrawList list, UiTransform? element, Texture texture)
    {
        if (element.Exists() && Matrix3x2.Invert(list.View, out var fromScreen))
        {
            list.Add(texture, WholeTexture, ElementBounds.GetScreenArea(element), fromScreen, Color.White);
        }
    }
}
