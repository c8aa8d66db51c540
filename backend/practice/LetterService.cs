namespace Backend;

/// <summary>Shows the letters to an address, or all.</summary>
internal sealed class LetterService : PracticeService
{
    public LetterService(World world)
        : base(world)
    {
        var box = new LetterBox(world);
        On("GET", "", call => Answer.Json(box.To(call.Query("to")).Select(static letter =>
            new { to = letter.To, subject = letter.Subject, text = letter.Text, authCode = letter.Code, link = letter.Link, sent = letter.Sent })));
    }
}
