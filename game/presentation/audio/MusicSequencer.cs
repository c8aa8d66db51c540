using Nexo;

namespace Vrelworks.Framework.Services.AudioService;

/// <summary>Starts the next piece of music when the current piece has ended.</summary>
internal sealed class MusicSequencer : Component
{
    public required AudioSource Source { get; init; }

    public required Action PlayNext { get; init; }

    protected override void OnUpdate()
    {
        if (Source.HasEnded)
        {
            PlayNext();
        }
    }
}
