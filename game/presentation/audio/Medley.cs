using Nexo;

namespace Vrelworks.Framework.Services.AudioService;

/// <summary>Lets the next piece of music begin when one has come to its end.</summary>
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
