using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Runs an action four times per second, to keep a UI element up to date.</summary>
internal sealed class PeriodicUpdate(Action update) : Component
{
    private const float Interval = 0.25f;
    private float _nextUpdateTime;

    protected override void OnCreated() => Update();

    protected override void OnUpdate()
    {
        if (Time.RealTime >= _nextUpdateTime)
        {
            Update();
        }
    }

    private void Update()
    {
        _nextUpdateTime = Time.RealTime + Interval;
        update();
    }
}
