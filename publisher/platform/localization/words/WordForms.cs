namespace Quenza.Content.QLocalization;

// None of these enums has a member with the value 0, because 0 means that a grammatical form is not set.
public enum Gender
{
    Common = 1,
    Feminine = 2,
    Masculine = 3,
    Neuter = 4,
}

public enum Article
{
    Definite = 1,
    Indefinite = 2,
    Construct = 3,
}

public enum Case
{
    Accusative = 1,
    Nominative = 2,
    Genitive = 3,
    Dative = 4,
    Instrumental = 5,
    Vocative = 6,
    Locative = 7,
    Prepositional = 8,
}

public enum Plural
{
    Singular = 1,
    Two = 2,
    Few = 3,
    Plural = 4,
}
