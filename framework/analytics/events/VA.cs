using Nexo;

namespace Vrelworks.Framework.Services.Analytics;

/// <summary>The studio's own event SDK.</summary>
public static class VA
{
    static VA() => ProcessState.OnReset(static () => Config = new VAConfig());

    public static VAConfig Config { get; private set; } = new();
}
