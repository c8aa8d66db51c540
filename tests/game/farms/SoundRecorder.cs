/*
 * Stands in for the audio services in a test farm: it keeps the name of each effect that the game
 * plays, and answers the rest of the interface with empty methods and fixed "not muted" results.
 */
using Nexo;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.AudioService;
using Xunit;

namespace Game.Tests;

/// <summary>Audio service that records the played effects instead of playing them.</summary>
internal sealed class SoundRecorder : AbstractService, IMusicAudio, IAudio
{
    /// <summary>
    /// Names stay in call order, repeats included. A farm that restarts gets a new recorder, so its
    /// list starts over.
    /// </summary>
    public List<string> PlayedEffects { get; } = [];

    public void PlayEffect(string effect, float volume, float pitch, bool isLoop)
    {
        // Fails the test before anything is recorded if the effect has no sound file; "pop", for
        // example, needs "sound/effects/pop-1".
        Assert.Contains($"sound/effects/{effect}-1", Resources.FindFiles("sound/effects/"));
        PlayedEffects.Add(effect);
    }

    public bool IsMuted() => false;

    public void ToggleAudio()
    {
    }

    public void PlayMusic(float volume, float pitch)
    {
    }

    public bool IsMusicMuted() => false;

    public void SetMusic(Music music)
    {
    }

    public void ToggleMusic()
    {
    }

    public void StopEffect(string effect)
    {
    }

    public void PauseLoopingSounds()
    {
    }

    public void UnpauseLoopingSounds()
    {
    }

    public void PauseMusic()
    {
    }

    public void UnpauseMusic()
    {
    }

    public void Awake()
    {
    }

    public void Start()
    {
    }

    public void Destroy()
    {
    }
}
