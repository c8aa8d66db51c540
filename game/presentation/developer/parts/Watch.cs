using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Runs an action four times per second, to keep a UI element up to date.</summary>
internal sealed class Watch(Action look) : Component
{
    private const float Seconds = 0.25f;
    private float _next;

    protected override void OnCreated() => Look();

    protected override void OnUpdate()
    {
        if (Time.RealTime >= _next)
        {
            Look();
        }
    }

    private void Look()
    {
        _next = Time.RealTime + Seconds;
        look();
    }
}
