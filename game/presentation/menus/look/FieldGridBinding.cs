using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Displays how many tiles an item occupies on the farm, as a grid of dashed squares. Hidden if the size is zero.</summary>
internal sealed class FieldGridBinding : ComponentBinding<UiTransform, IntVector2>
{
    /// <summary>The side length of a square in the grid, in canvas units.</summary>
    public float fieldSize;

    protected override bool UpdatesWhileHidden => true;

    /// <summary>Shows a grid with the given numbers of columns and rows, or hides the element if there are none.</summary>
    protected override void OnValueChanged(IntVector2 newValue)
    {
        foreach (var oldField in Object.Children.ToArray())
        {
            oldField.Destroy();
        }

        component.Size = new(newValue.x * fieldSize, newValue.y * fieldSize);
        for (var row = 0; row < newValue.y; row++)
        {
            for (var column = 0; column < newValue.x; column++)
            {
                Ui.Image("ui/field").Size(fieldSize, fieldSize).BottomLeft(column * fieldSize, row * fieldSize).AddToScene(Object);
            }
        }

        Object.SetActive(newValue != default);
    }
}
