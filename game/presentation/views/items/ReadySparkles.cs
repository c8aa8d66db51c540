using Nexo;

namespace Vrelworks.Orchado;

internal static class ReadySparkles
{
    /// <summary>
    /// Adjusts the sparkles above products that can be collected. More products mean more, larger and warmer sparkles.
    /// </summary>
    /// <param name="fullness">The amount of products relative to the capacity, from 0 to 1.</param>
    public static void SetFullness(this ParticleSystem particles, float fullness)
    {
        particles.EmissionRate = (fullness * 6) + 1.75f;
        particles.StartSizeFactor = (fullness * 0.1f) + 0.3f;
        particles.StartColor = AnimationUtils.GetParticleColor(fullness);
    }
}
