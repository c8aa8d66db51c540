using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows short texts that rise and fade.</summary>
public sealed class FloatingTextManager : Component
{
    public static void CreateFloatingText(
        string textToShow,
        Vector3? popupPosition = null,
        float? translation = null,
        Vector2? rectFrameSize = null,
        string? fontToUse = null,
        Color? fontColor = null,
        float timeOnScreen = 1,
        float scaleFactor = 1,
        SceneObject? parent = null,
        TextAlignment alignment = TextAlignment.Center)
    {
    }

    public static void ContinuousFloatingText(string textToShow, Vector3 popupPosition)
    {
    }

    public static void StopFloatingText()
    {
    }
}
