using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Runs an action four times per second, to keep a UI element up to date.</summary>
internal sealed class PeriodicUpdate(Action update) : Component
{
    private const float Interval = 0.25f;
    private float _nextUpdate;

    protected override void OnCreated() => Update();

    protected override void OnUpdate()
    {
        if (Time.RealTime >= _nextUpdate)
        {
            Update();
        }
    }

    private void Update()
    {
        _nextUpdate = Time.RealTime + Interval;
        update();
    }
}
