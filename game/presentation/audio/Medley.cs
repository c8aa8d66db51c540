using Nexo;

namespace Vrelworks.Framework.Services.AudioService;

/// <summary>Starts the next piece of music when the current piece has ended.</summary>
internal sealed class Medley : Component
{
    public required AudioSource Source { get; init; }

    public required Action Next { get; init; }

    protected override void OnUpdate()
    {
        if (Source.HasEnded)
        {
            Next();
        }
    }
}
