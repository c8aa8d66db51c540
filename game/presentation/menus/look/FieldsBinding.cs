using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Displays how many fields an item occupies on the farm, as a grid of dashed squares. Hidden if the size is zero.</summary>
internal sealed class FieldsBinding : ComponentBinding<Rectangle, IntVector2>
{
    /// <summary>The side length of a square.</summary>
    public float field;

    protected override bool FollowsWhileHidden => true;

    protected override void OnValueChanged(IntVector2 newValue)
    {
        foreach (var old in Object.Children.ToArray())
        {
            old.Destroy();
        }

        component.Size = new(newValue.x * field, newValue.y * field);
        for (var i = 0; i < newValue.x * newValue.y; i++)
        {
            var column = i % newValue.x;
            var row = i / newValue.x;
            Ui.Image("ui/field").Size(field, field).BottomLeft(column * field, row * field).Wake(Object);
        }

        Object.SetActive(newValue != default);
    }
}
