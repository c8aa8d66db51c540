namespace Vrelworks.Orchado;

/// <summary>The app store's dialog that asks the player for a review. The game never shows it.</summary>
public static class NativeReviewRequest
{
    public static void RequestReview()
    {
    }
}
