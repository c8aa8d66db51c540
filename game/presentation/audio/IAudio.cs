namespace Vrelworks.Framework.Services.AudioService;

/// <summary>Plays sound effects by their names.</summary>
public interface IAudio
{
    void PlayEffect(string effect, float volume, float pitch, bool isLoop);

    bool IsMuted();

    void ToggleAudio();
}
