using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Nexo;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>
/// Plays the engine's sound on the default audio device. Without a device, the game continues silently until one is connected.
/// </summary>
/// <remarks>Must be used on the main thread. Calls that may block run on other threads, because a sound system can hang.</remarks>
internal sealed unsafe class SoundOutput : IDisposable
{
    private const int ChannelCount = 2;
    private const int FramesPerBlock = 1024;

    /// <summary>How long the sound system can go without requesting samples before it counts as stopped, in milliseconds.</summary>
    private const int RequestTimeout = 2000;

    /// <summary>The time between two checks of the sound system, in milliseconds.</summary>
    private const int CheckInterval = 2000;

    /// <summary>How long to wait for the audio device to close when the program ends, in milliseconds.</summary>
    private const int CloseTimeout = 2000;

    /// <summary>
    /// How long to wait for an audio operation, in milliseconds. A working sound system is faster, even on a slow machine.
    /// </summary>
    private const int WaitTimeout = 300;

    private static long _lastRequestTime;
    private Task _lastTask = Task.CompletedTask;
    private SDL_AudioStream* _stream;
    private long _nextCheckTime;
    private bool _hasOpenedBefore;
    private bool _hasLoggedOpenError;

    /// <summary>Opens the audio device, unless it is already open.</summary>
    public void Start()
    {
        if (OperatingSystem.IsLinux())
        {
            // SDL's default buffer causes dropouts on a busy machine. Twice its size adds about 20 ms of latency.
            SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, "2048"u8);
        }

        if (SDL_WasInit(SDL_InitFlags.SDL_INIT_AUDIO) == 0)
        {
            // A sound system that hangs must not block the game, so this method only waits for a short time.
            RunInBackgroundAndWait(InitializeAudio);
        }

        RunInBackground(OpenDevice);
    }

    /// <summary>Closes the audio device, so that it can go idle.</summary>
    public void Stop() => RunInBackground(CloseDevice);

    /// <summary>
    /// Reopens the audio device if the sound system has stopped, for example because it was restarted. Called each frame.
    /// </summary>
    public void Update()
    {
        var currentTime = Environment.TickCount64;
        if (!_lastTask.IsCompleted || !_hasOpenedBefore || currentTime < _nextCheckTime)
        {
            return;
        }

        _nextCheckTime = currentTime + CheckInterval;
        if (_stream != null)
        {
            RunInBackground(CloseDeviceIfStopped);
            return;
        }

        // Only PulseAudio needs a new connection. The other drivers find a restarted server on their own.
        if (SDL_GetCurrentAudioDriver() == "pulseaudio")
        {
            // SDL reports lost devices to the main thread through its event queue. These reports must arrive before the devices are freed.
            SDL_PumpEvents();
            RunInBackgroundAndWait(QuitAudio);
        }

        Start();
    }

    /// <summary>Closes the audio device, but does not wait indefinitely for a sound system that hangs.</summary>
    public void Dispose()
    {
        Stop();
        RunInBackground(QuitAudio);
        _lastTask.Wait(CloseTimeout);
    }

    private static void QuitAudio() => SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);

    /// <summary>Runs an audio operation on a background thread, after all earlier operations have ended.</summary>
    private void RunInBackground(Action action) => _lastTask = _lastTask.ContinueWith(_ => action(), TaskScheduler.Default);

    /// <summary>
    /// Runs an audio operation on a background thread and waits for it, up to <see cref="WaitTimeout"/>. SDL's event loop must not access
    /// the audio subsystem during the operation.
    /// </summary>
    private void RunInBackgroundAndWait(Action action)
    {
        RunInBackground(action);
        _lastTask.Wait(WaitTimeout);
    }

    private void InitializeAudio()
    {
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
        {
            LogOpenErrorOnce();
        }
    }

    private void OpenDevice()
    {
        if (_stream != null)
        {
            return;
        }

        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = ChannelCount, freq = AudioMixer.SampleRate };
        _stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &FillStream, 0);
        if (_stream == null)
        {
            LogOpenErrorOnce();
            return;
        }

        // Keep using this driver. While a sound server is down, SDL would otherwise open the sound card directly and lock the server out.
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, SDL_GetCurrentAudioDriver());
        _hasOpenedBefore = true;

        // Counts as a request, so that the device does not seem to have stopped before its first request.
        Volatile.Write(ref _lastRequestTime, Environment.TickCount64);
        SDL_ResumeAudioStreamDevice(_stream);
    }

    private void CloseDevice()
    {
        SDL_DestroyAudioStream(_stream);
        _stream = null;
    }

    /// <summary>Closes the audio device if it has disappeared or no longer requests samples.</summary>
    private void CloseDeviceIfStopped()
    {
        var deviceName = SDL_GetAudioDeviceName(SDL_GetAudioStreamDevice(_stream));
        using var devices = SDL_GetAudioPlaybackDevices();
        var isConnected = Enumerable.Range(0, devices?.Count ?? 0).Any(i => SDL_GetAudioDeviceName(devices![i]) == deviceName);
        var timeSinceLastRequest = Environment.TickCount64 - Volatile.Read(ref _lastRequestTime);
        if (!isConnected || timeSinceLastRequest > RequestTimeout)
        {
            CloseDevice();
        }
    }

    private void LogOpenErrorOnce()
    {
        if (!_hasLoggedOpenError)
        {
            _hasLoggedOpenError = true;
            EngineConsole.LogWarning($"The audio device could not be opened: {SDL_GetError()}");
        }
    }

    /// <summary>Called by SDL on its audio thread when the stream needs more samples.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void FillStream(nint state, SDL_AudioStream* stream, int requestedByteCount, int totalBytes)
    {
        Span<float> samples = stackalloc float[FramesPerBlock * ChannelCount];
        var blockByteCount = samples.Length * sizeof(float);
        fixed (float* firstSample = samples)
        {
            // SDL accepts more samples than it requested, so whole blocks are sent.
            for (var remainingByteCount = requestedByteCount; remainingByteCount > 0; remainingByteCount -= blockByteCount)
            {
                AudioMixer.Fill(samples);
                SDL_PutAudioStreamData(stream, (nint)firstSample, blockByteCount);
            }
        }

        Volatile.Write(ref _lastRequestTime, Environment.TickCount64);
    }
}
