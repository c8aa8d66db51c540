namespace Vrelworks.Orchado;

/// <summary>The store's own question for a review. The game never asks it.</summary>
public static class NativeReviewRequest
{
    public static void RequestReview()
    {
    }
}
