using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A bubble that opens below something and points to it.</summary>
public abstract class PointingTooltip : Component
{
    private const float FromEdge = 24;
    private float _place;
    private SceneObject[] _arrows = [];
    private float _room;

    public void Hide() => Object.SetActive(false);

    /// <summary>Shows the bubble below a place of the world. It stays on the screen, while its arrows point to the place itself.</summary>
    protected void ShowBelow(float x, params SceneObject[] arrows)
    {
        (_place, _arrows) = (x, arrows);
        Place();
        Object.SetActive(true);
    }

    protected override void OnLateUpdate()
    {
        if (_room != WideDisplay.Room)
        {
            Place();
        }
    }

    private void Place()
    {
        _room = WideDisplay.Room;
        var (left, right) = WideDisplay.Edges;
        var reach = ((Object.Get<Rectangle>()!.Size.X / 2) + FromEdge) * Object.World.M11;
        Object.Position = Object.Position with { X = Math.Clamp(_place, left + reach, right - reach) };
        foreach (var arrow in _arrows)
        {
            arrow.Position = arrow.Position with { X = Math.Clamp(_place, left, right) };
        }
    }
}
