using System.Numerics;

namespace Nexo;

/// <summary>Emits small sprites that move, rotate, grow and fade, such as sparkles over ripe fruit.</summary>
/// <remarks>
/// Particles move with the object. All properties can be changed while the system plays, but most of them only affect new particles.
/// </remarks>
public sealed class ParticleSystem : Renderer
{
    /// <summary>The maximum number of particles at the same time.</summary>
    public const int MaxParticleCount = 500;

    /// <summary>The maximum simulation step, in seconds.</summary>
    private const float MaxStep = 0.05f;
    private const float MinLifetime = 0.01f;

    private static uint _lastRandomSeed;
    private Particle[] _particles = [];
    private int _particleCount;
    private uint _randomState = ++_lastRandomSeed * 0x9e3779b9;
    private float _emissionRate = 10;
    private float _startSizeFactor = 1;
    private float _cycleTime;
    private float _pendingParticleCount;
    private float _pendingTime;
    private bool _isPlaying;

    static ParticleSystem() => StaticState.OnReset(() => _lastRandomSeed = 0);

    public Sprite? Sprite { get; set; }

    /// <summary>The duration of an emission cycle, in seconds.</summary>
    public float Duration { get; set; } = 1;

    /// <summary>Whether a new cycle starts at the end of each cycle.</summary>
    public bool Loops { get; set; } = true;

    /// <summary>Whether the system starts automatically when its object becomes active.</summary>
    public bool PlaysWhenEnabled { get; set; } = true;

    /// <summary>The number of particles that are emitted per second. Values that are not finite are treated as 0.</summary>
    public float EmissionRate
    {
        get => _emissionRate;
        set => _emissionRate = float.IsFinite(value) ? MathF.Max(0, value) : 0;
    }

    /// <summary>The number of particles that are emitted at once at the start of each cycle.</summary>
    public int BurstCount { get; set; }

    /// <summary>A factor that <see cref="Size"/> is multiplied by. Values that are not finite are treated as 0.</summary>
    public float StartSizeFactor
    {
        get => _startSizeFactor;
        set => _startSizeFactor = float.IsFinite(value) ? MathF.Max(0, value) : 0;
    }

    public Color StartColor { get; set; } = Color.White;

    /// <summary>The lifetime of a particle, in seconds.</summary>
    public FloatRange Lifetime { get; set; } = new(0.8f, 1.2f);

    /// <summary>The initial speed of a particle, in world units per second.</summary>
    public FloatRange Speed { get; set; } = new(0.5f, 1);

    /// <summary>The initial size of a particle, relative to the size of the sprite.</summary>
    public FloatRange Size { get; set; } = new(0.8f, 1.2f);

    /// <summary>The direction in which particles move, in degrees counterclockwise from the right.</summary>
    public float Direction { get; set; } = 90;

    /// <summary>The angle of the emission cone around <see cref="Direction"/>, in degrees. 360 emits in all directions.</summary>
    public float SpreadAngle { get; set; } = 60;

    /// <summary>The size of the area around the object in which particles appear.</summary>
    public Vector2 EmissionArea { get; set; }

    /// <summary>The downward acceleration, in units per second squared. Particles rise if the value is negative.</summary>
    public float Gravity { get; set; }

    /// <summary>The rotation speed of a particle, in degrees per second counterclockwise.</summary>
    public FloatRange RotationSpeed { get; set; }

    /// <summary>The factor for the size of a particle, depending on its age from 0 (new) to 1 (expired).</summary>
    public Curve SizeOverLife { get; set; } = Curve.One;

    /// <summary>The factor for the alpha of a particle, depending on its age from 0 (new) to 1 (expired).</summary>
    public Curve AlphaOverLife { get; set; } = new((0, 0), (0.15f, 1), (0.6f, 1), (1, 0));

    /// <summary>Whether the system emits particles. Existing particles remain after the system has stopped.</summary>
    public bool IsPlaying
    {
        get
        {
            SimulatePendingTime();
            return _isPlaying;
        }
    }

    public int Count
    {
        get
        {
            SimulatePendingTime();
            return _particleCount;
        }
    }

    /// <summary>Starts emitting particles, unless the system is already playing.</summary>
    public void Play()
    {
        if (!IsPlaying)
        {
            _isPlaying = true;
            _cycleTime = 0;
            _pendingParticleCount = 0;
        }
    }

    /// <summary>Stops emitting particles. Existing particles remain until the end of their lifetime.</summary>
    public void Stop()
    {
        SimulatePendingTime();
        _isPlaying = false;
    }

    public override void Draw(DrawList list)
    {
        SimulatePendingTime();
        if (Sprite == null)
        {
            return;
        }

        var size = Sprite.Size / Sprite.PixelsPerUnit;
        var area = new Rect(size.X / -2, size.Y / -2, size.X, size.Y);
        foreach (ref var particle in _particles.AsSpan(0, _particleCount))
        {
            var lifeProgress = particle.Age / particle.Lifetime;
            var scale = particle.Size * SizeOverLife.Evaluate(lifeProgress);
            var transformation = Matrix3x2.CreateScale(scale) * Matrix3x2.CreateRotation(particle.Angle);
            transformation.Translation = particle.Position;
            var color = particle.Color.WithAlpha(particle.Color.A * AlphaOverLife.Evaluate(lifeProgress));
            list.Add(Sprite.Texture, Sprite.Source, area, transformation * Object.WorldMatrix, color);
        }
    }

    protected override void OnEnabled()
    {
        if (PlaysWhenEnabled)
        {
            Play();
        }
    }

    protected override void OnDisabled()
    {
        _isPlaying = false;
        _pendingTime = 0;
        _particleCount = 0;
    }

    protected override void OnUpdate() => _pendingTime += Time.DeltaTime;

    /// <summary>
    /// Simulates the particles for the time since the last drawn frame. This way, frames that are not drawn cost nothing.
    /// </summary>
    /// <remarks>The simulated time is limited, because the state after a long time looks like the state after a short time.</remarks>
    private void SimulatePendingTime()
    {
        var seconds = MathF.Min(_pendingTime, Duration + Lifetime.High);
        _pendingTime = 0;
        for (; seconds > 0; seconds -= MaxStep)
        {
            var step = MathF.Min(seconds, MaxStep);
            MoveParticles(step);
            if (_isPlaying)
            {
                EmitParticles(step);
            }
        }
    }

    /// <summary>Moves all particles and removes expired ones. The order of the remaining particles does not change.</summary>
    private void MoveParticles(float seconds)
    {
        var remainingCount = 0;
        foreach (ref var particle in _particles.AsSpan(0, _particleCount))
        {
            particle.Age += seconds;
            if (particle.Age < particle.Lifetime)
            {
                particle.Velocity.Y -= Gravity * seconds;
                particle.Position += particle.Velocity * seconds;
                particle.Angle += particle.RotationSpeed * seconds;
                _particles[remainingCount] = particle;
                remainingCount++;
            }
        }

        _particleCount = remainingCount;
    }

    private void EmitParticles(float seconds)
    {
        // The burst belongs to the first step of a cycle. Steps are never empty, so the time is greater than 0 afterwards.
        if (_cycleTime == 0)
        {
            SpawnParticles(BurstCount);
        }

        _cycleTime += seconds;
        _pendingParticleCount += EmissionRate * seconds;
        var newParticleCount = (int)MathF.Min(_pendingParticleCount, MaxParticleCount);
        _pendingParticleCount -= newParticleCount;
        SpawnParticles(newParticleCount);

        if (_cycleTime >= Duration)
        {
            _cycleTime = 0;
            _isPlaying = Loops;
        }
    }

    private void SpawnParticles(int count)
    {
        var totalCount = Math.Min(_particleCount + count, MaxParticleCount);
        if (totalCount > _particles.Length)
        {
            var capacity = Math.Min(MaxParticleCount, _particles.Length * 2);
            Array.Resize(ref _particles, Math.Max(totalCount, capacity));
        }

        while (_particleCount < totalCount)
        {
            var angle = float.DegreesToRadians(Direction + (SpreadAngle * (GetRandomNumber() - 0.5f)));
            _particles[_particleCount++] = new Particle
            {
                Position = EmissionArea * (new Vector2(GetRandomNumber(), GetRandomNumber()) - new Vector2(0.5f)),
                Velocity = Speed.Interpolate(GetRandomNumber()) * new Vector2(MathF.Cos(angle), MathF.Sin(angle)),
                Lifetime = MathF.Max(MinLifetime, Lifetime.Interpolate(GetRandomNumber())),
                Size = Size.Interpolate(GetRandomNumber()) * StartSizeFactor,
                RotationSpeed = float.DegreesToRadians(RotationSpeed.Interpolate(GetRandomNumber())),
                Color = StartColor,
            };
        }
    }

    /// <summary>
    /// Returns a random number from 0 to 1. Particles have their own generator so that decoration does not affect the random numbers of the
    /// game.
    /// </summary>
    private float GetRandomNumber()
    {
        // Xorshift generator
        _randomState ^= _randomState << 13;
        _randomState ^= _randomState >> 17;
        _randomState ^= _randomState << 5;
        return (_randomState >> 8) / (float)(1 << 24);
    }

    private struct Particle
    {
        public Vector2 Position;
        public Vector2 Velocity;
        public float Age;
        public float Lifetime;
        public float Size;
        public float Angle;
        public float RotationSpeed;
        public Color Color;
    }
}

/// <summary>A range of values. Each particle uses a random value from the range.</summary>
public readonly record struct FloatRange(float Low, float High)
{
    public float Interpolate(float fraction) => Low + ((High - Low) * fraction);

    public static implicit operator FloatRange(float value) => new(value, value);
}
