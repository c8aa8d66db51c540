using System.Globalization;
using System.Numerics;
using System.Text.RegularExpressions;
using Nexo;
using Vrelworks.DataBinding.Core;
using Vrelworks.Orchado;

/// <summary>
/// Replaces names of parts of the interface in the text of the lessons by their places on the canvas: *[[name]]* by the whole place,
/// *[[name]x]* by one coordinate, *[[name]x+40]* by one that is changed by a whole number.
/// </summary>
public static partial class TutorialJsonParser
{
    public const string VECTOR_REGEX = @"(\*\[\[)([a-zA-Z]+)(\]\]\*)";
    public const string VECTOR_FIELD_REGEX = @"(\*\[\[)([a-zA-Z]+)(\])([a-zA-Z])(\]\*)";
    public const string VECTOR_FIELD_WC_REGEX = @"(\*\[\[)([a-zA-Z]+)(\])(\w)(\+|\-|\*|\/)(\d+)(\]\*)";

    /// <param name="context">Knows the parts of the interface under "tutorialref.NAME".</param>
    public static string Parse(Context context, string json) =>
        ReplaceVectorFieldsWithCalculation(context, ReplaceVectorFields(context, ReplaceVectors(context, json)));

    private static string ReplaceVectors(Context context, string json) =>
        Vectors().Replace(json, match => RecordJson.Write(SimplifiedVector2.Parse(PlaceOf(context, match))));

    private static string ReplaceVectorFields(Context context, string json) =>
        VectorFields().Replace(json, match => Write(FieldOf(context, match)));

    private static string ReplaceVectorFieldsWithCalculation(Context context, string json) =>
        VectorFieldsWithCalculation().Replace(json, match => Write(Calculate(FieldOf(context, match), match)));

    [GeneratedRegex(VECTOR_REGEX)]
    private static partial Regex Vectors();

    [GeneratedRegex(VECTOR_FIELD_REGEX)]
    private static partial Regex VectorFields();

    [GeneratedRegex(VECTOR_FIELD_WC_REGEX)]
    private static partial Regex VectorFieldsWithCalculation();

    /// <summary>A name that nobody has registered counts as the middle of the canvas: one wrong hole is better than no lessons.</summary>
    private static Vector2 PlaceOf(Context context, Match match)
    {
        var name = match.Groups[2].Value;
        if (context.GetValue<SceneObject>($"tutorialref.{name}") is { IsAlive: true } part)
        {
            // On the way through the world a place loses its last digits.
            return Vector2.Round(Main.GetInstance().menuManager.Object.Get<Canvas>()!.WorldToCanvas(part.Position) * 100) / 100;
        }

        EngineConsole.LogError($"The lessons point at '{name}', but no part of the interface has that name.");
        return Vector2.Zero;
    }

    private static float FieldOf(Context context, Match match)
    {
        var place = PlaceOf(context, match);
        switch (match.Groups[4].Value)
        {
            case "x":
                return place.X;
            case "y":
                return place.Y;
            default:
                EngineConsole.LogError($"'{match.Value}' in the lessons names no coordinate; there are x and y.");
                return 0;
        }
    }

    private static float Calculate(float value, Match match)
    {
        var operand = float.Parse(match.Groups[6].ValueSpan, CultureInfo.InvariantCulture);
        return match.Groups[5].Value switch
        {
            "+" => value + operand,
            "-" => value - operand,
            "*" => value * operand,
            _ => operand == 0 ? 0 : value / operand,
        };
    }

    private static string Write(float number) => number.ToString("G7", CultureInfo.InvariantCulture);
}
