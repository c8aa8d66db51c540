using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows how much room a thing takes on the farm, with a dashed square for each field. Without a size it is not there.</summary>
internal sealed class FieldsBinding : ComponentBinding<Rectangle, IntVector2>
{
    /// <summary>The side of a square.</summary>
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
            Ui.Image("ui/field").Size(field, field).BottomLeft(i % newValue.x * field, i / newValue.x * field).AddToScene(Object);
        }

        Object.SetActive(newValue != default);
    }
}
