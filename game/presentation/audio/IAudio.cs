namespace Vrelworks.Framework.Services.AudioService;

/// <summary>Plays sound effects by name.</summary>
public interface IAudio
{
    void PlayEffect(string effect, float volume, float pitch, bool isLoop);

    bool IsMuted();

    void ToggleAudio();
}
