using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Displays how many tiles an item occupies on the farm, as a grid of dashed squares. Hidden if the size is zero.</summary>
internal sealed class TileGridBinding : ComponentBinding<UiTransform, IntVector2>
{
    /// <summary>The side length of a square in the grid, in canvas units.</summary>
    public float tileSize;

    protected override bool UpdatesWhileHidden => true;

    /// <summary>Shows a grid with the given numbers of columns and rows, or hides the element if there are none.</summary>
    protected override void OnValueChanged(IntVector2 newValue)
    {
        foreach (var oldTile in Object.Children.ToArray())
        {
            oldTile.Destroy();
        }

        component.Size = new(newValue.x * tileSize, newValue.y * tileSize);
        for (var row = 0; row < newValue.y; row++)
        {
            for (var column = 0; column < newValue.x; column++)
            {
                Ui.Image("ui/field").Size(tileSize, tileSize).BottomLeft(column * tileSize, row * tileSize).AddToScene(Object);
            }
        }

        Object.SetActive(newValue != default);
    }
}
