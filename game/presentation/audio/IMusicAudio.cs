/*
 * Separates choosing a piece of music from playing it, and gives music and looping effects their
 * own pause and unpause calls.
 */
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.AudioService;

public enum Music
{
    /// <summary>
    /// Being zero, this is also the value of a Music field that was never assigned.
    /// </summary>
    Game = 0,
}

/// <summary>Plays music, and pauses or stops looping sound effects.</summary>
public interface IMusicAudio : IService
{
    void PlayMusic(float volume, float pitch);

    bool IsMusicMuted();

    void SetMusic(Music music);

    void ToggleMusic();

    void StopEffect(string effect);

    void PauseLoopingSounds();

    void UnpauseLoopingSounds();

    void PauseMusic();

    void UnpauseMusic();
}
