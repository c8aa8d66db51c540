using Nexo;

namespace Vrelworks.Orchado;

internal static class ReadySparkles
{
    /// <summary>
    /// Adjusts the sparkles above products that can be collected. The more products there are, the more, larger and warmer the sparkles.
    /// </summary>
    /// <param name="full">The amount of products relative to the capacity, from 0 to 1.</param>
    public static void ShowFullness(this ParticleSystem particles, float full)
    {
        particles.EmissionRate = (full * 6) + 1.75f;
        particles.StartSizeFactor = (full * 0.1f) + 0.3f;
        particles.StartColor = AnimationUtils.GetParticleColor(full);
    }
}
