namespace Outside.Social;

/// <summary>How the practice network treats those who want to sign in.</summary>
public enum SimulatedChoice
{
    /// <summary>Lets the player choose who he is.</summary>
    Asks,

    /// <summary>Signs in whoever was there last, without a question.</summary>
    Silent,
    Cancelled,
    Failed,

    /// <summary>Answers nothing, and does not even get ready.</summary>
    Never,
}
