using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Nexo;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>Brings what the engine mixes to the loudspeakers. Without any the game plays on in silence, until some are plugged in.</summary>
internal sealed unsafe class SoundOutput : IDisposable
{
    private const int Channels = 2;
    private const int SamplesAtOnce = 1024;

    private SDL_AudioStream* _stream;
    private bool _hasWarned;

    /// <summary>Begins to sound, if it can and does not yet.</summary>
    public void Start()
    {
        if (_stream != null)
        {
            return;
        }

        if (OperatingSystem.IsLinux())
        {
            // Twice what SDL takes here by itself, or a busy machine leaves holes. A tap is heard a fiftieth of a second later.
            SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, "2048"u8);
        }

        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = Channels, freq = AudioMixer.SampleRate };
        if (SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
        {
            _stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Fill, 0);
        }

        if (_stream != null)
        {
            SDL_ResumeAudioStreamDevice(_stream);
        }
        else if (!_hasWarned)
        {
            _hasWarned = true;
            EngineConsole.LogWarning($"There is no sound output: {SDL_GetError()}");
        }
    }

    public void Pause() => SDL_PauseAudioStreamDevice(_stream);

    public void Resume() => SDL_ResumeAudioStreamDevice(_stream);

    public void Dispose()
    {
        SDL_DestroyAudioStream(_stream);
        _stream = null;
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
    }
}
