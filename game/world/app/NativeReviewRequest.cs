namespace Vrelworks.Orchado;

/// <summary>A placeholder for the app store's review dialog, which this game does not show.</summary>
public static class NativeReviewRequest
{
    public static void RequestReview()
    {
    }
}
