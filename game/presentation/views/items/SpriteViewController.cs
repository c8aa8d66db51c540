/*
 * Sets up the item through the base class, then lets the subclass choose the sprite in
 * UpdateVisual, so entity data must be ready before Show.
 */
using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Base class of the views that consist of one sprite: crops, unidentified crops and decorations.</summary>
public abstract class SpriteViewController : ItemViewController
{
    public SpriteRenderer visual = null!;

    public abstract void UpdateVisual();

    public override void Show(bool animated)
    {
        base.Show(animated);
        UpdateVisual();
    }

    public override void Hide(bool animated)
    {
        base.Hide(animated);
        visual.Object.LocalScale = Vector3.One;
    }

    /// <summary>
    /// Unlike the base method, this leaves other child sprites, such as the merge highlight,
    /// untinted.
    /// </summary>
    public override void SetActiveColor(bool value) => visual.Color = value ? Color.White : disabledColor;

    public override void SetSortingOrder()
    {
        // Null off the board, which keeps the previous order. Two rows up from the front: 2 * 10 +
        // 1 = 21.
        var rowOrder = RowSortingOrder;
        if (rowOrder != null)
        {
            visual.SortingOrder = rowOrder.Value + 1;
        }
    }
}
