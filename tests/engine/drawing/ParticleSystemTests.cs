/*
 * Checks the number of living particles during continuous emission, after a stop and after bursts.
 * The tests share one setup and change its settings before or between runs of the host.
 */
using Xunit;

namespace Nexo.Tests;

public sealed class ParticleSystemTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    /// <summary>
    /// Field initializers run from top to bottom, so the host exists before this object is created.
    /// </summary>
    private readonly ParticleSystem _particles = SceneObject.Create("sparkle").Add(new ParticleSystem { Lifetime = 1, EmissionRate = 20 });

    public void Dispose() => _host.Dispose();

    [Fact]
    public void StoppingEndsTheEmissionButNotTheLivingParticles()
    {
        // Twenty particles are emitted each second, and each of them lives for one second.
        _host.Run(3);
        Assert.InRange(_particles.Count, 18, 21);

        _particles.Stop();
        _host.Run(0.5);
        // Half a second after the stop, about half of the twenty particles have not reached their
        // lifetime. The range allows for frame boundaries.
        Assert.InRange(_particles.Count, 8, 12);

        _host.Run(0.6);
        Assert.Equal(0, _particles.Count);
    }

    [Fact]
    public void ABurstIsEmittedOnceEachTimeTheObjectIsShown()
    {
        _particles.EmissionRate = 0;
        _particles.Loops = false;
        _particles.BurstCount = 7;
        _host.Run(0.5);
        Assert.Equal(7, _particles.Count);

        _host.Run(2);
        Assert.False(_particles.IsPlaying);
        Assert.Equal(0, _particles.Count);

        // Hiding and showing the object restarts a system that had finished playing.
        _particles.Object.SetActive(false);
        _particles.Object.SetActive(true);
        _host.Run(0.5);
        Assert.Equal(7, _particles.Count);
    }

    /// <summary>Settings that are not finite numbers become 0.</summary>
    [Fact]
    public void AnInvalidEmissionRateEmitsNothing()
    {
        // This replaces the rate of 20, which would otherwise emit particles during the run.
        _particles.EmissionRate = float.NaN;
        _particles.StartSizeFactor = float.PositiveInfinity;
        _host.Run(1);

        Assert.Equal(0, _particles.Count);
        Assert.Equal(0, _particles.StartSizeFactor);
    }
}
