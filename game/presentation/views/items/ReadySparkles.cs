using Nexo;

namespace Vrelworks.Orchado;

internal static class ReadySparkles
{
    /// <summary>Sparkles over what waits to be collected: the fuller, the more, the larger and the warmer.</summary>
    public static void ShowFullness(this ParticleSystem particles, float full)
    {
        particles.EmissionRate = (full * 6) + 1.75f;
        particles.StartSizeFactor = (full * 0.1f) + 0.3f;
        particles.StartColor = AnimationUtils.GetParticleColor(full);
    }
}
