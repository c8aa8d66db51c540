namespace Backend;

/// <summary>Simulates the game's page in an app store, on which players can rate the game. Ratings are not stored.</summary>
internal sealed class RatingService : SimulatorService
{
    private const string Address = "https://apps.vrelworks.example/orchado";
    private const int MaximumStars = 5;

    public RatingService(BackendState state)
        : base(state)
    {
        AddOperation("GET", "orchado", ShowQuestion);
        AddOperation("GET", "details", ShowQuestion);
        AddOperation("GET", "orchado/{stars}", static request => Response.Json(CreateThankYouPage(request.GetNumber("stars"))));
    }

    private static Response ShowQuestion(ServiceRequest request) =>
        Response.Json(CreatePage("Do you like Orchado?", "How many stars would you give it?"));

    private static WebStorePage CreateThankYouPage(long stars) => stars switch
    {
        < 1 or > MaximumStars => throw ServiceException.NotFound($"{stars}"),
        < 4 => CreatePage(
            "Thank you for being honest!", "What could we do better? Tell us through \"Write to us\" in the settings.", stars),
        _ => CreatePage("Thank you!", "Your stars make the whole farm happy.", stars),
    };

    private static WebStorePage CreatePage(string headline, string text, long givenStars = 0) => new(
        headline,
        text,
        "ui/guide",
        stars: new { given = givenStars, addresses = Enumerable.Range(1, MaximumStars).Select(static stars => $"{Address}/{stars}") });
}
