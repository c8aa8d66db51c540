/*
 * Looks up the decoration's sprite by its id when the base class shows the view, at normal scale.
 */
using System.Numerics;

namespace Vrelworks.Orchado;

/// <summary>Displays a decoration.</summary>
public sealed class DecorationViewController : SpriteViewController
{
    public override void UpdateVisual()
    {
        visual.Sprite = DecorationVisualFactory.Instance.GetDecorationSprite(entity.decoration.data.id);
        visual.Object.LocalScale = Vector3.One;
    }
}
