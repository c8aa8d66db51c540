namespace Vrelworks.Orchado;

/// <summary>Whether a pack is offered now.</summary>
public struct OfferStatus
{
    public bool isActive { get; set; }

    /// <summary>Until the offer ends; zero when there is none.</summary>
    public TimeSpan timeLeft { get; set; }

    /// <summary>Whether the very question has opened the offer.</summary>
    public bool isNewActivation { get; set; }

    /// <summary>Whether it is offered for the second and last time.</summary>
    public bool isLastChance { get; set; }
}
