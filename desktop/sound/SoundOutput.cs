using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Nexo;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>
/// Brings what the engine mixes to the loudspeakers. Without any the game plays on in silence, until some are plugged in. Belongs to the main
/// thread, which leaves all dealings with the sound system to others: one that hangs would keep it for ever.
/// </summary>
internal sealed unsafe class SoundOutput : IDisposable
{
    private const int Channels = 2;
    private const int SamplesAtOnce = 1024;

    /// <summary>After so many milliseconds in which nobody fetches any sound, the sound system has ended.</summary>
    private const int Patience = 2000;

    /// <summary>So many milliseconds are enough to reach a sound system that does not hang, also on a slow machine.</summary>
    private const int Moment = 300;

    private static long _lastFetch;
    private Task _lastChange = Task.CompletedTask;
    private SDL_AudioStream* _stream;
    private long _nextLook;
    private bool _hasSounded;
    private bool _hasWarned;

    /// <summary>Begins to sound, if it can and does not yet.</summary>
    public void Start()
    {
        if (OperatingSystem.IsLinux())
        {
            // Twice what SDL takes here by itself, or a busy machine leaves holes. A tap is heard a fiftieth of a second later.
            SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, "2048"u8);
        }

        if (SDL_WasInit(SDL_InitFlags.SDL_INIT_AUDIO) == 0)
        {
            ChangeSystem(Enter);
        }

        Change(Open);
    }

    /// <summary>Lets go of the loudspeakers, so that they can rest.</summary>
    public void Stop() => Change(Close);

    /// <summary>Called each frame. When the sound system has ended, as when somebody restarts it, only a new beginning finds the next one.</summary>
    public void Look()
    {
        var now = Environment.TickCount64;
        if (!_lastChange.IsCompleted || !_hasSounded || now < _nextLook)
        {
            return;
        }

        _nextLook = now + Patience;
        if (_stream != null)
        {
            Change(CloseUnheard);
            return;
        }

        // Streams of other sound systems find the next server themselves.
        if (SDL_GetCurrentAudioDriver() == "pulseaudio")
        {
            ChangeSystem(Leave);
        }

        Start();
    }

    /// <summary>What a sound system that hangs does not let go of ends with the process.</summary>
    public void Dispose()
    {
        Stop();
        Change(Leave);
        _lastChange.Wait(Patience);
    }

    private static void Leave() => SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);

    /// <summary>Opens or closes on another thread, one after the other.</summary>
    private void Change(Action change) => _lastChange = _lastChange.ContinueWith(_ => change(), TaskScheduler.Default);

    /// <summary>Taking events looks for news of the sound system too. So none are taken while that begins or ends, unless it hangs.</summary>
    private void ChangeSystem(Action change)
    {
        Change(change);
        _lastChange.Wait(Moment);
    }

    private void Enter()
    {
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
        {
            WarnOnce();
        }
    }

    private void Open()
    {
        if (_stream != null)
        {
            return;
        }

        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = Channels, freq = AudioMixer.SampleRate };
        _stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Fill, 0);
        if (_stream == null)
        {
            WarnOnce();
            return;
        }

        // While a sound server is away, SDL would take the sound card itself, and the server could not have it back.
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, SDL_GetCurrentAudioDriver());
        _hasSounded = true;
        Volatile.Write(ref _lastFetch, Environment.TickCount64);
        SDL_ResumeAudioStreamDevice(_stream);
    }

    private void Close()
    {
        SDL_DestroyAudioStream(_stream);
        _stream = null;
    }

    /// <summary>Some sound systems take the loudspeakers with them when they end, others only fall silent.</summary>
    private void CloseUnheard()
    {
        var loudspeakers = SDL_GetAudioDeviceName(SDL_GetAudioStreamDevice(_stream));
        using var present = SDL_GetAudioPlaybackDevices();
        var arePresent = Enumerable.Range(0, present?.Count ?? 0).Any(i => SDL_GetAudioDeviceName(present![i]) == loudspeakers);
        if (!arePresent || Environment.TickCount64 - Volatile.Read(ref _lastFetch) > Patience)
        {
            Close();
        }
    }

    private void WarnOnce()
    {
        if (!_hasWarned)
        {
            _hasWarned = true;
            EngineConsole.LogWarning($"There is no sound output: {SDL_GetError()}");
        }
    }

    /// <summary>Called on the sound system's own thread when it runs low.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fill(nint state, SDL_AudioStream* stream, int wantedBytes, int totalBytes)
    {
        Span<float> samples = stackalloc float[SamplesAtOnce * Channels];
        fixed (float* start = samples)
        {
            for (var bytes = wantedBytes; bytes > 0; bytes -= samples.Length * sizeof(float))
            {
                AudioMixer.Fill(samples);
                SDL_PutAudioStreamData(stream, (nint)start, samples.Length * sizeof(float));
            }
        }

        Volatile.Write(ref _lastFetch, Environment.TickCount64);
    }
}
