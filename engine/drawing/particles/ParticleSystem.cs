using System.Numerics;

namespace Nexo;

/// <summary>
/// Throws small pictures that fly, turn, grow and fade: sparkles over ripe fruit, a burst at a merge. They move along with the
/// object. All fields may be changed while it plays and count for the particles thrown from then on.
/// </summary>
public sealed class ParticleSystem : Renderer
{
    /// <summary>More are never alive at once, whatever the fields say.</summary>
    public const int Limit = 500;

    /// <summary>The longest step in which they fly, in seconds.</summary>
    private const float LongestStep = 0.05f;

    private static uint _seeds;
    private Particle[] _particles = [];
    private int _count;
    private uint _random = ++_seeds * 0x9e3779b9;
    private float _emissionRate = 10;
    private float _startSizeFactor = 1;
    private float _time;
    private float _due;
    private float _unseen;
    private bool _isPlaying;

    static ParticleSystem() => ProcessState.OnReset(() => _seeds = 0);

    /// <summary>What is thrown.</summary>
    public Sprite? Sprite { get; set; }

    /// <summary>Seconds for which it throws; a looping one begins again after them.</summary>
    public float Duration { get; set; } = 1;

    public bool Loops { get; set; } = true;

    /// <summary>Whether it plays by itself each time its object becomes active.</summary>
    public bool PlaysWhenShown { get; set; } = true;

    /// <summary>Particles thrown in a second. What is no number counts as 0.</summary>
    public float EmissionRate
    {
        get => _emissionRate;
        set => _emissionRate = float.IsFinite(value) ? MathF.Max(0, value) : 0;
    }

    /// <summary>Particles thrown at once at the beginning of each round.</summary>
    public int Burst { get; set; }

    /// <summary>Multiplies <see cref="Size"/>. What is no number counts as 0.</summary>
    public float StartSizeFactor
    {
        get => _startSizeFactor;
        set => _startSizeFactor = float.IsFinite(value) ? MathF.Max(0, value) : 0;
    }

    public Color StartColor { get; set; } = Color.White;

    /// <summary>Seconds that a particle lives.</summary>
    public Between Lifetime { get; set; } = new(0.8f, 1.2f);

    /// <summary>Units in a second at the start.</summary>
    public Between Speed { get; set; } = new(0.5f, 1);

    /// <summary>The sprite's size at the start; 1 is its own.</summary>
    public Between Size { get; set; } = new(0.8f, 1.2f);

    /// <summary>Where particles fly, in degrees against the clock from the right.</summary>
    public float Direction { get; set; } = 90;

    /// <summary>The angle within which they fly about the direction; 360 for all round.</summary>
    public float Spread { get; set; } = 60;

    /// <summary>The area about the object in which they start.</summary>
    public Vector2 Area { get; set; }

    /// <summary>Units in a second by which they fall faster in each second; below 0 they rise.</summary>
    public float Gravity { get; set; }

    /// <summary>Degrees in a second against the clock.</summary>
    public Between Spin { get; set; }

    /// <summary>Multiplies the size over a particle's life, from 0 to 1.</summary>
    public Curve SizeOverLife { get; set; } = Curve.One;

    /// <summary>Multiplies the alpha over a particle's life, from 0 to 1.</summary>
    public Curve AlphaOverLife { get; set; } = new((0, 0), (0.15f, 1), (0.6f, 1), (1, 0));

    /// <summary>Whether it throws particles; those that fly live on after the end.</summary>
    public bool IsPlaying
    {
        get
        {
            CatchUp();
            return _isPlaying;
        }
    }

    public int Count
    {
        get
        {
            CatchUp();
            return _count;
        }
    }

    /// <summary>Begins to throw; does nothing while it plays.</summary>
    public void Play()
    {
        if (!IsPlaying)
        {
            _isPlaying = true;
            _time = _due = 0;
        }
    }

    /// <summary>Throws no more; what flies lives on.</summary>
    public void Stop()
    {
        CatchUp();
        _isPlaying = false;
    }

    public override void Draw(DrawList list)
    {
        CatchUp();
        if (Sprite == null)
        {
            return;
        }

        var size = Sprite.Size / Sprite.PixelsPerUnit;
        var area = new Rect(size.X / -2, size.Y / -2, size.X, size.Y);
        foreach (ref var particle in _particles.AsSpan(0, _count))
        {
            var life = particle.Age / particle.Lifetime;
            var place = Matrix3x2.CreateScale(particle.Size * SizeOverLife.At(life)) * Matrix3x2.CreateRotation(particle.Angle);
            place.Translation = particle.Position;
            list.Add(Sprite.Texture, Sprite.Source, area, place * Object.World, particle.Color.WithAlpha(particle.Color.A * AlphaOverLife.At(life)));
        }
    }

    protected override void OnEnabled()
    {
        if (PlaysWhenShown)
        {
            Play();
        }
    }

    protected override void OnDisabled()
    {
        _isPlaying = false;
        _unseen = _count = 0;
    }

    protected override void OnUpdate() => _unseen += Time.DeltaTime;

    /// <summary>Lets the time pass that nobody has seen: frames that are not drawn cost nothing. After a long while all is as after a short one.</summary>
    private void CatchUp()
    {
        var seconds = MathF.Min(_unseen, Duration + Lifetime.High);
        _unseen = 0;
        for (; seconds > 0; seconds -= LongestStep)
        {
            var step = MathF.Min(seconds, LongestStep);
            Fly(step);
            if (_isPlaying)
            {
                Emit(step);
            }
        }
    }

    /// <summary>Moves what flies and closes the gaps of what has ended, in order, so that nothing changes its place in the picture.</summary>
    private void Fly(float seconds)
    {
        var alive = 0;
        foreach (ref var particle in _particles.AsSpan(0, _count))
        {
            particle.Age += seconds;
            if (particle.Age < particle.Lifetime)
            {
                particle.Velocity.Y -= Gravity * seconds;
                particle.Position += particle.Velocity * seconds;
                particle.Angle += particle.Spin * seconds;
                _particles[alive++] = particle;
            }
        }

        _count = alive;
    }

    private void Emit(float seconds)
    {
        if (_time == 0)
        {
            Throw(Burst);
        }

        _time += seconds;
        _due += EmissionRate * seconds;
        var whole = (int)MathF.Min(_due, Limit);
        _due -= whole;
        Throw(whole);
        if (_time >= Duration)
        {
            _time = 0;
            _isPlaying = Loops;
        }
    }

    private void Throw(int count)
    {
        var end = Math.Min(_count + count, Limit);
        if (end > _particles.Length)
        {
            Array.Resize(ref _particles, Math.Max(end, Math.Min(Limit, _particles.Length * 2)));
        }

        while (_count < end)
        {
            var angle = float.DegreesToRadians(Direction + (Spread * (Random() - 0.5f)));
            _particles[_count++] = new Particle
            {
                Position = Area * (new Vector2(Random(), Random()) - new Vector2(0.5f)),
                Velocity = Speed.At(Random()) * new Vector2(MathF.Cos(angle), MathF.Sin(angle)),
                Lifetime = MathF.Max(0.01f, Lifetime.At(Random())),
                Size = Size.At(Random()) * StartSizeFactor,
                Spin = float.DegreesToRadians(Spin.At(Random())),
                Color = StartColor,
            };
        }
    }

    /// <summary>Random numbers for particles alone: what only decorates must not change what the game's dice throw.</summary>
    private float Random()
    {
        _random ^= _random << 13;
        _random ^= _random >> 17;
        _random ^= _random << 5;
        return (_random >> 8) / (float)(1 << 24);
    }

    private struct Particle
    {
        public Vector2 Position;
        public Vector2 Velocity;
        public float Age;
        public float Lifetime;
        public float Size;
        public float Angle;
        public float Spin;
        public Color Color;
    }
}

/// <summary>A range from which each particle takes its own value.</summary>
public readonly record struct Between(float Low, float High)
{
    public float At(float part) => Low + ((High - Low) * part);

    public static implicit operator Between(float value) => new(value, value);
}
